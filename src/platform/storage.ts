import { createStore, get, promisifyRequest, type UseStore } from 'idb-keyval'

/** Keys and plain values that outlive the app. */
export interface KeyValueStorage {
  /** All keys that begin with the prefix, also of values that can't be read any more. */
  keys(prefix: string): Promise<readonly string[]>
  /** All entries whose key begins with the prefix. */
  readAll(prefix: string): Promise<ReadonlyMap<string, unknown>>
  read(key: string): Promise<unknown>
  /** Stores every value, and removes the keys whose value is undefined: all of it or nothing. */
  write(changes: ReadonlyMap<string, unknown>): Promise<void>
}

export function createDatabaseStorage(database: string, table: string): KeyValueStorage {
  // Opened at the first use, so that an app that only starts up doesn't wait for it.
  let opened: UseStore | undefined
  const use: UseStore = (mode, callback) => {
    opened ??= createStore(database, table)
    return opened(mode, callback)
  }
  const keysIn = async (store: IDBObjectStore, prefix: string) =>
    (await promisifyRequest(store.getAllKeys(startingWith(prefix)))).map(String)
  return {
    keys: prefix => use('readonly', store => keysIn(store, prefix)),
    readAll: prefix =>
      use('readonly', async store => {
        const values = promisifyRequest(store.getAll(startingWith(prefix)))
        const keys = await keysIn(store, prefix)
        return new Map((await values).map((value, place) => [keys[place] ?? '', value]))
      }),
    read: key => get(key, use),
    write: changes =>
      use('readwrite', store => {
        for (const [key, value] of changes) {
          if (value === undefined) store.delete(key)
          else store.put(value, key)
        }
        // Without this a page that closes now may take the write with it.
        store.transaction.commit()
        return promisifyRequest(store.transaction)
      }),
  }
}

const startingWith = (prefix: string) => IDBKeyRange.bound(prefix, `${prefix}\uffff`)

export function createMemoryStorage(): KeyValueStorage {
  const data = new Map<string, unknown>()
  return {
    keys: async prefix => [...data.keys()].filter(key => key.startsWith(prefix)),
    readAll: async prefix =>
      new Map(
        [...data]
          .filter(([key]) => key.startsWith(prefix))
          .map(([key, value]) => [key, structuredClone(value)]),
      ),
    read: async key => structuredClone(data.get(key)),
    write: async changes => {
      const copies = structuredClone(changes)
      for (const [key, value] of copies) {
        if (value === undefined) data.delete(key)
        else data.set(key, value)
      }
    },
  }
}
