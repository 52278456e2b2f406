import { existsSync, readFileSync, rmSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { fail, root } from './lib/run.mjs';

const folder = resolve(root, process.env.VORNA_DATA ?? '.data');
// A running Vorna would go on writing into files that are gone.
const addressFile = join(folder, 'address');
const address = existsSync(addressFile) ? readFileSync(addressFile, 'utf8') : undefined;
if (address && (await fetch(address).catch(() => undefined))) {
  fail(`Vorna is running at ${address}. Stop it first.`);
}
rmSync(folder, { recursive: true, force: true });
console.info(`${folder} is removed: the next start is the first day again.`);
