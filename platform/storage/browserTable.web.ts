/** A named table of the browser's database, reduced to what the stores above it need. */
export interface BrowserTable {
  get<T>(key: string): Promise<T | undefined>;
  put(key: string, value: unknown): Promise<void>;
  delete(key: string): Promise<void>;
  /** All keys, or those that begin with `prefix`. */
  keys(prefix?: string): Promise<string[]>;
  values<T>(prefix: string): Promise<T[]>;
  /** Removes every key that begins with `prefix`, in one step. */
  clear(prefix: string): Promise<void>;
}

function settled<T>(request: IDBRequest<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error ?? new Error('the browser database refused'));
  });
}

const beginningWith = (prefix: string) => IDBKeyRange.bound(prefix, `${prefix}\uffff`);

export function browserTable(database: string, table = 'records'): BrowserTable {
  let opened: Promise<IDBDatabase> | undefined;
  const open = () => {
    opened ??= new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(database, 1);
      request.onupgradeneeded = () => request.result.createObjectStore(table);
      request.onsuccess = () => {
        // Another window may want to delete or upgrade the database; holding on would block it.
        request.result.onversionchange = () => {
          request.result.close();
          opened = undefined;
        };
        resolve(request.result);
      };
      request.onerror = () => reject(request.error ?? new Error('the browser database is closed'));
    });
    opened.catch(() => (opened = undefined));
    return opened;
  };
  const objects = async (mode: IDBTransactionMode) =>
    (await open()).transaction(table, mode).objectStore(table);
  return {
    get: async (key) => settled(await objects('readonly').then((store) => store.get(key))),
    put: async (key, value) => void (await settled((await objects('readwrite')).put(value, key))),
    delete: async (key) => void (await settled((await objects('readwrite')).delete(key))),
    async keys(prefix) {
      const range = prefix ? beginningWith(prefix) : undefined;
      return (await settled((await objects('readonly')).getAllKeys(range))).map(String);
    },
    values: async (prefix) => settled((await objects('readonly')).getAll(beginningWith(prefix))),
    clear: async (prefix) =>
      void (await settled((await objects('readwrite')).delete(beginningWith(prefix)))),
  };
}
