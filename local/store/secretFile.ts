import { closeSync, fsyncSync, openSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const WHOLE = /^(0x)?[0-9a-f]{64}$/;

/**
 * A secret of 32 bytes in hexadecimal digits, made when it is first needed. An empty or short file, as a full disk
 * leaves it, would be no secret: it is made anew.
 */
export function loadOrCreateSecret(dataFolder: string, name: string, create: () => string): string {
  const path = join(dataFolder, name);
  const known = read(path);
  if (WHOLE.test(known)) return known;
  const secret = create();
  const unfinished = `${path}.new`;
  const file = openSync(unfinished, 'w', 0o600);
  try {
    writeFileSync(file, secret);
    fsyncSync(file);
  } finally {
    closeSync(file);
  }
  renameSync(unfinished, path);
  return secret;
}

function read(path: string): string {
  try {
    return readFileSync(path, 'utf8').trim();
  } catch (error) {
    if (error instanceof Error && 'code' in error && error.code === 'ENOENT') return '';
    throw error;
  }
}
