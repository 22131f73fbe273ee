import IconStar from '@tabler/icons-react/icons/IconStar'
import IconStarFilled from '@tabler/icons-react/icons/IconStarFilled'
import styles from './StarRating.module.css'

interface StarRatingProps {
  readonly label: string
  readonly count: number
  /** From 1; below it there's no rating yet. */
  readonly rating: number
  /** Without it the stars only show. */
  readonly onRate?: (rating: number) => void
}

export const StarRating = ({ label, count, rating, onRate }: StarRatingProps) => (
  <fieldset className={styles.rating}>
    <legend className={styles.label}>{label}</legend>
    {Array.from({ length: count }, (_, index) => index + 1).map(star => (
      <button
        key={star}
        type="button"
        aria-label={`${star} / ${count}`}
        aria-pressed={star === rating}
        disabled={!onRate}
        onClick={() => onRate?.(star)}
      >
        {star <= rating ? <IconStarFilled /> : <IconStar />}
      </button>
    ))}
  </fieldset>
)
