import { mkdirSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import fastify from 'fastify';
import { accountMigrations, createAccounts } from '@/local/accounts/accounts';
import { createFileStore, fileMigrations } from '@/local/files/fileStore';
import { openStore } from '@/local/store/database';
import { createImService } from './imService';
import { imMigrations } from './schema';
import { registerUploads } from './messages/uploads';

/** The chat service alone, with its uploads: for tests and measurements. Port 0 takes a free one. */
export async function startChatServer(dataFolder: string, port = 0) {
  mkdirSync(dataFolder, { recursive: true });
  const store = openStore(join(dataFolder, 'vorna.db'), [
    ...accountMigrations,
    ...imMigrations,
    ...fileMigrations,
  ]);
  const accounts = createAccounts(store);
  const im = createImService({ store, accounts, dataFolder });
  const server = fastify();
  // The port is known only once it is taken, and file addresses need it.
  const address: { origin: string } = { origin: '' };
  const files = createFileStore(store, dataFolder, () => address.origin);
  await files.serve(server);
  await registerUploads(server, files, im);
  im.attach(server.server);
  await server.listen({ port, host: '127.0.0.1' });
  address.origin = `http://127.0.0.1:${(server.server.address() as AddressInfo).port}`;
  return {
    origin: address.origin,
    im,
    accounts,
    store,
    async stop() {
      await im.close();
      await server.close();
      store.close();
    },
  };
}
