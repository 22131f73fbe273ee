import { getBanner } from '../../session/settings/selectors'
import { bind } from '../../store/bind'
import styles from './Banner.module.css'

/** The company's picture, if it has one. */
export const CompanyBanner = bind({ banner: getBanner })(({ banner }) =>
  banner ? <img className={styles.banner} src={banner} alt="" /> : <Banner />,
)

const houses = 'M0 96V66h22V52h26v20h18V42h30v30h20V58h24v18h26V52h20v22h124V46h26v18h24v32z'

/** On the road in the early morning. */
export const Banner = () => (
  <svg className={styles.banner} viewBox="0 0 360 112" preserveAspectRatio="xMidYMax slice" aria-hidden>
    <circle cx="274" cy="72" r="26" fill="var(--signal)" />
    <path d={houses} fill="var(--brand-dark)" />
    <path d="M0 96h360v16H0z" fill="var(--ink)" />
    <path d="M8 104h344" stroke="white" strokeOpacity="0.7" strokeWidth="2.5" strokeDasharray="16 14" />
    <g transform="translate(112 34)">
      <rect width="84" height="56" rx="5" fill="white" />
      <path d="m24 28 13 13 25-27" fill="none" stroke="var(--brand)" strokeWidth="8" strokeLinecap="round" />
      <path d="M88 18h24l18 20v18H88z" fill="var(--signal)" />
      <path d="M95 24h14l11 13H95z" fill="var(--ink)" />
      {[24, 106].map(x => (
        <circle key={x} cx={x} cy="58" r="9" fill="white" stroke="var(--ink)" strokeWidth="5" />
      ))}
    </g>
  </svg>
)
