/** A text that no other record has. It works on pages without https too, where `crypto.randomUUID` is missing. */
export const createId = (): string =>
  Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join('')
