import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { transformAsync } from '@babel/core';
import { rooms } from './lib/rooms.mjs';
import { root } from './lib/run.mjs';

const NOT_DRAWN = /^local\b|\.(test|types)\.tsx?$/;

async function leftOutOf(file) {
  const found = [];
  const logger = {
    logEvent(_file, { kind, detail, reason, fnLoc }) {
      if (!/Error|Skip|Diagnostic/.test(kind)) return;
      const why = detail?.options?.reason ?? detail?.reason ?? reason ?? kind;
      const at = detail?.options?.loc ?? detail?.loc ?? fnLoc;
      found.push(`${file}:${at?.start?.line ?? 1}  ${why}`);
    },
  };
  await transformAsync(readFileSync(join(root, file), 'utf8'), {
    filename: join(root, file),
    babelrc: false,
    configFile: false,
    code: false,
    parserOpts: { plugins: ['typescript', ...(file.endsWith('x') ? ['jsx'] : [])] },
    plugins: [['babel-plugin-react-compiler', { logger, target: '19', panicThreshold: 'none' }]],
  });
  return found;
}

/** Lists the components and hooks that the React compiler leaves unchanged. */
const files = rooms
  .flatMap((room) =>
    readdirSync(join(root, room), { recursive: true }).map((file) => join(room, file)),
  )
  .filter((file) => /\.tsx?$/.test(file) && !NOT_DRAWN.test(file));
const leftOut = (await Promise.all(files.map(leftOutOf))).flat();
if (leftOut.length > 0) {
  console.error(leftOut.join('\n'));
  process.exitCode = 1;
}
