import type { ReactNode } from 'react'
import styles from './Gallery.module.css'

interface DemoProps {
  readonly name: string
  readonly children: ReactNode
}

export const Demo = ({ name, children }: DemoProps) => (
  <section id={name} className={styles.demo} aria-label={name}>
    <h2>
      <a href={`#${name}`}>{name}</a>
    </h2>
    {children}
  </section>
)

export const doNothing = () => {}

/** As high as a small phone. */
export const Phone = ({ children }: { readonly children: ReactNode }) => (
  <div className={styles.phone}>{children}</div>
)
