import type { StoredRecord } from '../../persistence/record'
import { migrations } from './migrations'

/** Brings a record that an older app stored into today's form. */
export const migrate = (record: StoredRecord): StoredRecord =>
  migrations
    .filter(({ version }) => version > (record.schemaVersion ?? 0))
    .reduce((older, { migrate: step }) => step(older), record)
