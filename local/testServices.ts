import { mkdtempSync, rmSync } from 'node:fs';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { seed } from './seed/service';
import { allServices, startServices } from './services';
import { readSettings } from './settings';

const isFree = (port: number) =>
  new Promise<boolean>((resolve) => {
    const probe = createServer();
    probe.once('error', () => resolve(false));
    probe.listen(port, () => probe.close(() => resolve(true)));
  });

/** Beside each three ports that tests use; whoever listens here has them until its process ends. */
const claim = (port: number) =>
  new Promise<boolean>((resolve) => {
    const claimed = createServer().unref();
    claimed.once('error', () => resolve(false));
    claimed.listen(port + 5, '127.0.0.1', () => resolve(true));
  });

/** The first of three free ports in a row, so that any number of test services run beside each other. */
export async function threeFreePorts(): Promise<number> {
  for (;;) {
    const port = 20_000 + 10 * Math.floor(Math.random() * 1_000);
    if ((await claim(port)) && (await areThreeFree(port))) return port;
  }
}

export async function areThreeFree(port: number): Promise<boolean> {
  const free = await Promise.all([isFree(port), isFree(port + 1), isFree(port + 2)]);
  return free.every(Boolean);
}

/** All services on a fresh store and ports of their own, with nobody living there yet. */
export async function startTestServices() {
  const folder = mkdtempSync(join(tmpdir(), 'vorna-services-'));
  const port = String(await threeFreePorts());
  const settings = readSettings({ ...process.env, VORNA_PORT: port, VORNA_DATA: folder });
  const services = await startServices(
    settings,
    allServices.map((service) => (service === seed ? { migrations: seed.migrations } : service)),
  );
  return {
    ...services,
    settings,
    async end() {
      await services.stop();
      rmSync(folder, { recursive: true });
    },
  };
}
