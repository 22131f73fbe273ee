import type { RootState } from '../store/state'

type ValueOf<Fields, Defaults, Key extends keyof Fields & keyof Defaults> = Defaults[Key] extends undefined
  ? Fields[Key]
  : NonNullable<Fields[Key]> | Defaults[Key]

/**
 * Makes selectors that read one field of a record each, or its default where the server sent none. A field that was
 * sent empty stays empty.
 */
export const fieldsOf =
  <Fields extends object, Defaults extends { readonly [Key in keyof Fields]?: unknown }>(
    getRecord: (state: RootState) => Fields,
    defaults: Defaults,
  ) =>
  <Key extends keyof Fields & keyof Defaults>(key: Key) =>
  (state: RootState) => {
    const record = getRecord(state)
    return (key in record ? record[key] : defaults[key]) as ValueOf<Fields, Defaults, Key>
  }
