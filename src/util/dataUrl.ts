/** The bytes of a data URL; none for an empty one. */
export const dataUrlToBytes = (dataUrl = '') =>
  Uint8Array.from(atob(dataUrl.split(';base64,', 2)[1] ?? ''), character => character.charCodeAt(0))
