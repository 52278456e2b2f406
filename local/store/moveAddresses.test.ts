import { expect, it } from 'vitest';
import { openStore } from './database';
import { moveAddresses } from './moveAddresses';

it.each([4601, 4599, 5000])('pictures and links are found after a move from 4600 to %i', (port) => {
  const sql = 'CREATE TABLE talk (id INTEGER PRIMARY KEY, payload TEXT)';
  const store = openStore(':memory:', [{ name: 'talk', sql }]);
  const talkAt = (home: number) =>
    JSON.stringify([0, 1, 2].map((offset) => `http://localhost:${home + offset}/files/a`));
  moveAddresses(store, 4600);
  store.run('INSERT INTO talk (payload) VALUES (?)', talkAt(4600));
  moveAddresses(store, port);
  expect(store.get('SELECT payload FROM talk')).toEqual({ payload: talkAt(port) });
  store.close();
});
