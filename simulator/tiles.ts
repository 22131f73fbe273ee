const SIZE = 256
/** Streets of one zoom level lie on the side streets of the one before. */
const SIDE_STREETS = 8

const lines = (count: number, width: number, color: string) => {
  const step = SIZE / count
  const path = Array.from({ length: count }, (_, index) => {
    const at = index * step
    return `M${at} 0V${SIZE}M0 ${at}H${SIZE}`
  }).join('')
  return `<path d="${path}" stroke="${color}" stroke-width="${width}"/>`
}

/** One piece of a map for all places: a town without water or names. */
export const TILE = `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}">
<rect width="100%" height="100%" fill="#eef0ea"/>
${lines(SIDE_STREETS, 3, '#fff')}
${lines(2, 7, '#fff')}
${lines(1, 9, '#f7dfa5')}
</svg>`
