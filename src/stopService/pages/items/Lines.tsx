import styles from './Lines.module.css'

export const Lines = ({ text }: { readonly text: string }) =>
  text && <span className={styles.lines}>{text}</span>
