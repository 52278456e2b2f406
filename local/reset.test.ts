import { execFile } from 'node:child_process';
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';

it.each([
  ['removes its own data', ['vorna.db', 'chat-secret', 'chain-7.state'], []],
  [
    'leaves a folder with other things as it is',
    ['vorna.db', 'thesis.txt'],
    ['thesis.txt', 'vorna.db'],
  ],
  ['leaves a folder alone in which nothing ran', ['files'], ['files']],
])('a reset %s', async (_does, before, after) => {
  const folder = mkdtempSync(join(tmpdir(), 'vorna-reset-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  for (const name of before) {
    if (name === 'files') mkdirSync(join(folder, name));
    else writeFileSync(join(folder, name), '');
  }
  const env = { ...process.env, VORNA_DATA: folder };
  await new Promise((done) => execFile(process.execPath, ['scripts/reset.mjs'], { env }, done));
  expect(readdirSync(folder)).toEqual(after);
});
