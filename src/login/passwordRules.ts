import type { PasswordHint } from '../server/operations/session'

/** A rule that can't be read is the server's to check. */
function fulfils(password: string, rule: string): boolean | undefined {
  try {
    return new RegExp(rule).test(password)
  } catch {
    return undefined
  }
}

/** The rules with what the typed password makes of them. */
export const checkPassword = (hints: readonly PasswordHint[], password: string): readonly PasswordHint[] =>
  hints.map(hint => ({ ...hint, status: fulfils(password, hint.rule) ? 'OK' : 'NOT_OK' }))

export const mayChangePassword = (
  hints: readonly PasswordHint[],
  password: string,
  confirmation: string,
): boolean => password === confirmation && hints.every(({ rule }) => fulfils(password, rule) !== false)

/** For the text of a rule: "^.{8,}$" asks for 8 characters. */
export const numberIn = ({ rule }: PasswordHint): string => rule.replace(/\D/g, '')
