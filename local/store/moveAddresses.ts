import type { Store } from './database';

/** The ports of the app, the core API with all files, and the web host, counted from the first. */
const PORTS = [0, 1, 2];
const addressAt = (port: number) => `//localhost:${port}/`;

/**
 * Pictures, files and links are stored with their whole address. When the services start on other ports than the last
 * time, this moves all of them.
 */
export function moveAddresses(store: Store, port: number): void {
  store.exec('CREATE TABLE IF NOT EXISTS home (port INTEGER NOT NULL)');
  const before = store.get<{ port: number }>('SELECT port FROM home')?.port;
  if (before === port) return;
  store.transaction(() => {
    if (before !== undefined) {
      // Old and new ports may overlap: none may be moved twice.
      const order = port > before ? PORTS.toReversed() : PORTS;
      const columns = store.all<{ place: string; text: string }>(
        `SELECT m.name AS place, c.name AS text FROM sqlite_master m, pragma_table_info(m.name) c
         WHERE m.type = 'table' AND c.type = 'TEXT'`,
      );
      for (const { place, text } of columns) {
        for (const offset of order) {
          store.run(
            `UPDATE "${place}" SET "${text}" = replace("${text}", ?1, ?2) WHERE instr("${text}", ?1) > 0`,
            addressAt(before + offset),
            addressAt(port + offset),
          );
        }
      }
    }
    store.run('DELETE FROM home');
    store.run('INSERT INTO home VALUES (?)', port);
  });
}
