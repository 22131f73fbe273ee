/**
 * The one form of a server's address: with a scheme, scheme and host in small letters, no slash at the end. Where one
 * was pasted behind the scheme that stood there already, its own holds.
 */
export function toServerAddress(typed: string): string {
  const [, scheme = 'https://', rest = ''] = /^(?:.*(https?:\/\/))?(.*?)\/*$/is.exec(typed.trim()) ?? []
  const [host = '', ...path] = rest.split('/')
  return scheme.toLowerCase() + [host.toLowerCase(), ...path].join('/')
}

/** Older apps stored addresses as they were typed. */
export const isSameServer = (one: string, other: string): boolean =>
  one === other || toServerAddress(one) === toServerAddress(other)
