/*
 * Plugs the chat service into the host: its migrations, then its uploads, its paths and its
 * attachment to the HTTP server.
 */
import type { Service } from '@/local/service';
import { registerImPaths } from './paths';
import { imMigrations } from './schema';
import { registerUploads } from './messages/uploads';

export const im: Service = {
  migrations: imMigrations,
  async register({ api }, context) {
    await registerUploads(api, context.files, context.im);
    registerImPaths(api, context);
    context.im.attach(api.server);
  },
};
