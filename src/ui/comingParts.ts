/**
 * Parts of the app that are still to come: as long as nothing follows from them, nothing offers the way there.
 * Whoever builds one takes its row off the list.
 */
export const comingParts: ReadonlySet<string> = new Set([])
