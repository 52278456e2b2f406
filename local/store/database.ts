import Database from 'libsql';

export type SqlValue = string | number | bigint | Buffer | Uint8Array | null;

export interface Store {
  run(sql: string, ...params: SqlValue[]): { changes: number; lastInsertRowid: number };
  get<T>(sql: string, ...params: SqlValue[]): T | undefined;
  all<T>(sql: string, ...params: SqlValue[]): T[];
  exec(sql: string): void;
  /** Everything or nothing; a transaction inside another one belongs to it. */
  transaction<T>(work: () => T): T;
  close(): void;
}

/** A step of the schema, run once for each store, in the order given. */
export interface Migration {
  name: string;
  sql: string;
}

export class BrokenStoreError extends Error {
  override name = 'BrokenStoreError';
}

export function openStore(file: string, migrations: readonly Migration[]): Store {
  const database = openFile(file);
  const statements = new Map<string, Database.Statement>();
  const prepared = (sql: string) => {
    let statement = statements.get(sql);
    if (!statement) statements.set(sql, (statement = database.prepare(sql)));
    return statement;
  };
  let depth = 0;

  const store: Store = {
    run(sql, ...params) {
      const result = prepared(sql).run(...params);
      return { changes: result.changes, lastInsertRowid: Number(result.lastInsertRowid) };
    },
    get<T>(sql: string, ...params: SqlValue[]) {
      return withoutMetadata<T>(prepared(sql).get(...params));
    },
    all<T>(sql: string, ...params: SqlValue[]) {
      return prepared(sql).all(...params) as T[];
    },
    exec: (sql) => void database.exec(sql),
    transaction(work) {
      if (depth > 0) return work();
      depth += 1;
      database.exec('BEGIN IMMEDIATE');
      try {
        const result = work();
        database.exec('COMMIT');
        return result;
      } catch (error) {
        database.exec('ROLLBACK');
        throw error;
      } finally {
        depth -= 1;
      }
    },
    close() {
      statements.clear();
      database.close();
    },
  };
  migrate(store, migrations);
  return store;
}

function openFile(file: string): Database.Database {
  try {
    const database = new Database(file);
    database.exec(
      'PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON',
    );
    database.prepare('SELECT count(*) FROM sqlite_master').get();
    return database;
  } catch (error) {
    throw new BrokenStoreError(`The store ${file} can't be read (${String(error)}).`, {
      cause: error,
    });
  }
}

function migrate(store: Store, migrations: readonly Migration[]) {
  store.exec('CREATE TABLE IF NOT EXISTS migrations (name TEXT PRIMARY KEY)');
  const done = new Set(
    store.all<{ name: string }>('SELECT name FROM migrations').map((row) => row.name),
  );
  for (const { name, sql } of migrations) {
    if (done.has(name)) continue;
    store.transaction(() => {
      store.exec(sql);
      store.run('INSERT INTO migrations (name) VALUES (?)', name);
    });
  }
}

/** The driver adds a timing record to single rows; it must not travel into answers. */
function withoutMetadata<T>(row: unknown): T | undefined {
  if (row === undefined || row === null) return undefined;
  if (typeof row === 'object') delete (row as Record<string, unknown>)._metadata;
  return row as T;
}
