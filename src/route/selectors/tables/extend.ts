/** A record with relations in place of ids, or with other fields. */
export type With<Base, Fields> = Omit<Base, keyof Fields> & Fields

type Nothing = Record<never, never>

/**
 * Lays fields over a copy of the record. A spread that is followed by new fields takes ten times as long, which shows
 * where a whole route is joined.
 */
export const extend = <Base extends object, Fields extends object, More extends object = Nothing>(
  base: Base,
  fields: Fields,
  more?: More,
): With<Base, Fields & More> => Object.assign({}, base, fields, more) as unknown as With<Base, Fields & More>
