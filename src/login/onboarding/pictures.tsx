import type { ReactNode } from 'react'

// Drawn in the colours of the app, as they are on its screens.

const phone = (
  <rect x="9" y="2" width="64" height="92" rx="9" fill="white" stroke="var(--ink)" strokeWidth="3" />
)

const arrow = (path: string) => (
  <path
    d={path}
    fill="none"
    stroke="var(--active)"
    strokeWidth="5"
    strokeLinecap="round"
    strokeLinejoin="round"
  />
)

const Gesture = ({ children }: { readonly children: ReactNode }) => (
  <svg viewBox="0 0 82 96" width="82" height="96" aria-hidden>
    {phone}
    {children}
  </svg>
)

export const ScrollPicture = () => (
  <Gesture>
    <path
      d="M18 18h46M18 30h34M18 66h46M18 78h28"
      stroke="var(--line)"
      strokeWidth="6"
      strokeLinecap="round"
    />
    {arrow('M41 70V34M30 45l11-12 11 12')}
    <circle cx="41" cy="74" r="9" fill="var(--signal)" stroke="var(--ink)" strokeWidth="2.5" />
  </Gesture>
)

export const SwipePicture = () => (
  <Gesture>
    <path d="M18 18h46M18 30h34" stroke="var(--line)" strokeWidth="6" strokeLinecap="round" />
    {arrow('M56 56H24M35 45 23 56l12 11')}
    <circle cx="58" cy="56" r="9" fill="var(--signal)" stroke="var(--ink)" strokeWidth="2.5" />
    <circle cx="31" cy="82" r="3.5" fill="var(--brand)" />
    <circle cx="41" cy="82" r="3.5" fill="var(--line)" />
    <circle cx="51" cy="82" r="3.5" fill="var(--line)" />
  </Gesture>
)

const Pin = ({ x, y, isDone }: { readonly x: number; readonly y: number; readonly isDone?: boolean }) => (
  <g transform={`translate(${x} ${y})`}>
    <path
      d="M0 0c-8-9-12-14-12-20a12 12 0 0 1 24 0c0 6-4 11-12 20z"
      fill={isDone ? 'var(--positive)' : 'var(--signal)'}
      stroke="white"
      strokeWidth="2"
    />
    <circle cy="-20" r="4" fill="white" />
  </g>
)

const Streets = () => (
  <path
    d="M-10 30 350 8M-10 92 350 70M60-10 84 140M170-10 182 140M282-10 268 140"
    stroke="white"
    strokeOpacity="0.16"
    strokeWidth="9"
  />
)

const Way = () => (
  <path
    d="M36 88C70 40 120 96 172 62s70 10 130-22"
    fill="none"
    stroke="white"
    strokeWidth="4"
    strokeDasharray="2 9"
    strokeLinecap="round"
  />
)

/** A day's way through the town. */
export const RoutePicture = () => (
  <svg viewBox="0 0 336 120" aria-hidden>
    <rect width="336" height="120" fill="var(--brand)" />
    <Streets />
    <Way />
    <Pin x={36} y={88} isDone />
    <Pin x={172} y={62} />
    <Pin x={302} y={40} />
  </svg>
)

/** The figures of the day over its map. */
export const OverviewPicture = () => (
  <svg viewBox="0 0 180 120" height="120" aria-hidden>
    <rect x="2" y="2" width="176" height="116" rx="9" fill="white" stroke="var(--ink)" strokeWidth="3" />
    {[14, 68, 122].map((x, place) => (
      <g key={x} transform={`translate(${x} 14)`}>
        <rect width="44" height="32" rx="5" fill="var(--ground)" />
        <path d={`M8 12h${[18, 28, 22][place]}`} stroke="var(--brand)" strokeWidth="8" />
        <path d="M8 24h24" stroke="var(--edge)" strokeOpacity="0.5" strokeWidth="4" />
      </g>
    ))}
    <rect x="14" y="56" width="152" height="50" rx="5" fill="var(--brand)" />
    <path
      d="M28 92c20-34 40 4 62-14s34 2 58-10"
      fill="none"
      stroke="white"
      strokeWidth="3"
      strokeDasharray="2 6"
    />
    <circle cx="28" cy="92" r="5" fill="var(--signal)" />
    <circle cx="90" cy="78" r="5" fill="var(--signal)" />
    <circle cx="148" cy="68" r="5" fill="var(--signal)" />
  </svg>
)

/** A screen with more below and beside it. */
export const ScreensPicture = () => (
  <svg viewBox="0 0 336 96" aria-hidden>
    <rect width="336" height="96" fill="var(--brand)" />
    {[58, 138, 218].map((x, place) => (
      <g key={x} transform={`translate(${x} 14)`} opacity={place === 1 ? 1 : 0.45}>
        <rect width="60" height="96" rx="8" fill="white" />
        <path d="M0 16V8a8 8 0 0 1 8-8h44a8 8 0 0 1 8 8v8z" fill="var(--signal)" />
        <path d="M10 30h40M10 44h40M10 58h24M10 72h40" stroke="var(--line)" strokeWidth="6" />
      </g>
    ))}
  </svg>
)

/** Two stops of the list, one of them chosen. */
export const StopsPicture = () => (
  <svg viewBox="0 0 336 96" aria-hidden>
    <rect width="336" height="96" fill="var(--brand)" />
    {[12, 52].map((y, place) => (
      <g key={y} transform={`translate(48 ${y})`}>
        <rect width="240" height="34" rx="7" fill="white" />
        <circle cx="20" cy="17" r="10" fill={place === 0 ? 'var(--signal)' : 'var(--line)'} />
        {place === 0 && <path d="m15 17 4 4 7-8" fill="none" stroke="var(--ink)" strokeWidth="3" />}
        <path d="M42 12h120M42 23h76" stroke="var(--edge)" strokeOpacity="0.5" strokeWidth="6" />
      </g>
    ))}
  </svg>
)

/** Off to the first stop. */
export const TruckPicture = () => (
  <svg viewBox="0 0 230 125" width="230" height="125" aria-hidden>
    <circle cx="168" cy="34" r="20" fill="var(--signal)" />
    <path d="M0 110h230" stroke="var(--ink)" strokeWidth="4" />
    <rect x="34" y="34" width="104" height="62" rx="6" fill="var(--brand)" />
    <path d="M142 54h28l18 22v20h-46z" fill="var(--brand-dark)" />
    <path d="M150 61h16l11 14h-27z" fill="white" />
    <path d="m68 65 12 12 24-26" fill="none" stroke="white" strokeWidth="8" strokeLinecap="round" />
    {[66, 160].map(x => (
      <circle key={x} cx={x} cy="98" r="12" fill="white" stroke="var(--ink)" strokeWidth="6" />
    ))}
    <path d="M4 58h20M10 74h14" stroke="var(--edge)" strokeWidth="4" strokeLinecap="round" />
  </svg>
)
