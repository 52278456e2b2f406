import { readdirSync } from 'node:fs';
import { root } from './run.mjs';

const NO_ROOMS = /^(\.|node_modules|dist|android|assets|public|scripts|tests|test-results)/;

/** The folders that hold the app and its services. */
export const rooms = readdirSync(root, { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && !NO_ROOMS.test(entry.name))
  .map(({ name }) => name);
