import styles from './Lines.module.css'

/** A text with line breaks. */
export const Lines = ({ text }: { readonly text: string }) =>
  text && <span className={styles.lines}>{text}</span>
