import { rmSync } from 'node:fs';
import { resolve } from 'node:path';
import { root } from './lib/run.mjs';

const folder = resolve(root, process.env.VORNA_DATA ?? '.data');
rmSync(folder, { recursive: true, force: true });
console.info(`${folder} is removed: the next start is the first day again.`);
