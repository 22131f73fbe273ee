/** The same few each time. With `SEED=123` this one; with a number of new ones, so many. */
export function chooseSeeds(usual: number, fresh: string | undefined): readonly number[] {
  const { SEED } = process.env
  if (SEED) return [Number(SEED)]
  return Array.from({ length: Number(fresh ?? usual) }, (_, index) =>
    fresh ? Math.floor(Math.random() * 2 ** 32) : index + 1,
  )
}

export type Dice = (limit: number) => number

/** Whole numbers from 0 to below a limit that depend on the seed alone. */
export function createDice(seed: number): Dice {
  let state = seed
  return limit => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) % limit
  }
}
