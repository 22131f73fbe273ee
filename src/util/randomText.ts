const CHARACTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789'

/** Letters and digits: for keys and numbers that the phone gives to records of the server. */
export const randomText = (length: number): string =>
  Array.from(
    crypto.getRandomValues(new Uint32Array(length)),
    value => CHARACTERS[value % CHARACTERS.length],
  ).join('')
