import type { ReactNode } from 'react'
import { KitProvider } from '../KitProvider'
import { CardDemos } from './CardDemos'
import { DialogDemos } from './DialogDemos'
import { FieldDemos } from './FieldDemos'
import styles from './Gallery.module.css'
import { ListDemos } from './ListDemos'
import { NumberDemos } from './NumberDemos'
import { PageDemos } from './PageDemos'
import { PaperDemos } from './PaperDemos'

const SECTIONS: Readonly<Record<string, ReactNode>> = {
  Pages: <PageDemos />,
  Lists: <ListDemos />,
  Cards: <CardDemos />,
  Fields: <FieldDemos />,
  Numbers: <NumberDemos />,
  Paper: <PaperDemos />,
  Dialogs: <DialogDemos />,
}

/** All components in their states, for trying and for looking at. */
export const Gallery = () => (
  <KitProvider>
    <div className={styles.gallery}>
      <nav className={styles.nav}>
        {Object.keys(SECTIONS).map(name => (
          <a key={name} href={`#${name}`}>
            {name}
          </a>
        ))}
      </nav>
      {Object.entries(SECTIONS).map(([name, content]) => (
        <section key={name} id={name} className={styles.section}>
          <h1>{name}</h1>
          {content}
        </section>
      ))}
    </div>
  </KitProvider>
)
