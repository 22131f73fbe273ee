import styles from './PhotoStrip.module.css'

interface PhotoStripProps {
  readonly label: string
  /** Any address that an image can show. */
  readonly photos: readonly string[]
}

export const PhotoStrip = ({ label, photos }: PhotoStripProps) => (
  <ul className={styles.strip} aria-label={label}>
    {photos.map((photo, index) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: the same picture may be there twice
      <li key={index}>
        <img src={photo} alt={`${label} ${index + 1}`} width={120} height={90} />
      </li>
    ))}
  </ul>
)
