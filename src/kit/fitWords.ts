/** Smaller than this part of its size no text gets. */
const SMALLEST = 0.7

function shrink(label: HTMLElement) {
  const { style } = label
  if (style.fontSize) style.cssText = ''
  const room = label.clientWidth / label.scrollWidth
  if (!(room < 1)) return
  // A hundredth for widths that don't shrink evenly.
  style.fontSize = `${Math.max(SMALLEST, room - 0.01) * 100}%`
  if (room < SMALLEST) style.overflowWrap = 'anywhere'
}

/** As a `ref`: where the longest word is wider than its place, the text gets smaller, in place of torn words. */
export function fitWords(label: HTMLElement) {
  const observer = new ResizeObserver(() => shrink(label))
  observer.observe(label)
  // A place that got wider has room for the full size again.
  if (label.parentElement) observer.observe(label.parentElement)
  return () => observer.disconnect()
}
