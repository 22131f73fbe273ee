import type { StoredRecord } from '../../persistence/record'
import { migrations } from './migrations'

/** The form in which the app stores its state: that to which the last migration leads. */
export const STATE_SCHEMA_VERSION = Math.max(...migrations.map(({ version }) => version))

/** Brings a record that an older app stored into today's form. */
export const migrate = (record: StoredRecord): StoredRecord =>
  migrations
    .filter(({ version }) => version > (record.schemaVersion ?? 0))
    .reduce((older, { migrate: step }) => step(older), record)
