/** The app's sign: a road into the day. */
export const Logo = () => (
  <svg viewBox="0 0 64 64" width="64" height="64" aria-hidden>
    <rect width="64" height="64" rx="14" fill="var(--brand)" />
    <circle cx="32" cy="21" r="9" fill="var(--signal)" />
    <path d="M25 27h14l13 27H12z" fill="white" />
    <path d="M32 31v5m0 5v6" stroke="var(--brand)" strokeWidth="3.5" strokeLinecap="round" />
  </svg>
)
