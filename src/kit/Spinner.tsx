import styles from './Spinner.module.css'

/** As large as an icon in its place would be. */
export const Spinner = () => <span className={styles.spinner} aria-hidden />
