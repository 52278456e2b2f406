import { mkdirSync } from 'node:fs';
import { startServices } from './services';
import { readSettings, SettingError } from './settings';
import { BrokenStoreError } from './store/database';

/** Says what went wrong in one sentence that helps, and leaves everything on disk as it is. */
function explain(error: unknown): string {
  if (error instanceof SettingError) return error.message;
  if (error instanceof BrokenStoreError) {
    return `${error.message} Nothing was changed. Move the file away to start afresh.`;
  }
  if (error instanceof Error && 'code' in error && error.code === 'EADDRINUSE') {
    const taken = 'port' in error ? String(error.port) : '';
    return `Port ${taken} is in use. Stop what runs there, or choose others: VORNA_PORT=4700 npm start`;
  }
  return error instanceof Error ? (error.stack ?? error.message) : String(error);
}

async function main() {
  try {
    const settings = readSettings(process.env);
    mkdirSync(settings.dataFolder, { recursive: true });
    const services = await startServices(settings);
    const stop = () => void services.stop().then(() => process.exit(0));
    process.on('SIGINT', stop);
    process.on('SIGTERM', stop);
    process.send?.({ address: settings.appOrigin });
    console.info(`
  Vorna is at ${settings.appOrigin}

  Sign in with one tap as one of the people who live here, or with an e-mail of your own.
  For a second person, open the address in a private window.
  Stop with Ctrl+C; everything is kept in ${settings.dataFolder}.
`);
  } catch (error) {
    console.error(explain(error));
    process.exit(1);
  }
}

void main();
