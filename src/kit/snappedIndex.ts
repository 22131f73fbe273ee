/** Which slide a carousel rests on; nothing while it's between two, under a finger or on its way. */
export function snappedIndex(scrollLeft: number, slideWidth: number): number | undefined {
  const index = Math.round(scrollLeft / slideWidth)
  return Math.abs(scrollLeft - index * slideWidth) < 2 ? index : undefined
}
