import { useEffect, useRef } from 'react'
import styles from './DocumentFrame.module.css'
import { toFramedDocument } from './framedDocument'

interface DocumentFrameProps {
  /** For screen readers. */
  readonly title: string
  /** From the server or filled with what customers typed: no script of it runs, and nothing outside is loaded. */
  readonly html: string
}

/** As high as the document. One that's wider than the screen, such as a printed page, is drawn smaller. */
function fitDocument(frame: HTMLIFrameElement) {
  const page = frame.contentDocument?.documentElement
  const space = frame.parentElement
  if (!page || !space?.clientWidth) return
  // A document fills the frame, so it's measured in one that's too small.
  frame.style.width = `${space.clientWidth}px`
  frame.style.height = '0'
  const width = page.scrollWidth
  frame.style.width = `${width}px`
  const height = page.scrollHeight
  const scale = space.clientWidth / width
  frame.style.height = `${height}px`
  frame.style.scale = `${scale}`
  space.style.height = `${Math.ceil(height * scale)}px`
}

/** A document as it's printed or mailed. It can only be looked at. */
export function DocumentFrame({ title, html }: DocumentFrameProps) {
  const frame = useRef<HTMLIFrameElement>(null)

  useEffect(() => {
    const element = frame.current
    if (!element?.parentElement) return
    let width = 0
    const resizing = new ResizeObserver(([space]) => {
      // Its height is what we set.
      if (space?.contentRect.width === width) return
      width = space?.contentRect.width ?? 0
      fitDocument(element)
    })
    resizing.observe(element.parentElement)
    return () => resizing.disconnect()
  }, [])

  return (
    <div className={styles.space}>
      <iframe
        ref={frame}
        className={styles.frame}
        title={title}
        // Without `allow-scripts`. Its own origin would hide its height.
        sandbox="allow-same-origin"
        srcDoc={toFramedDocument(html)}
        tabIndex={-1}
        onLoad={event => fitDocument(event.currentTarget)}
      />
    </div>
  )
}
