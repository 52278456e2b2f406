import { fileURLToPath } from 'node:url';
import staticFiles from '@fastify/static';
import { ok } from '@/local/api/answers';
import type { Service } from '@/local/service';
import { registerAppHost } from './appHost';
import { version, versionCode } from '@/package.json';

export const app: Service = {
  async register(hosts, { settings }) {
    await registerAppHost(hosts.app, settings);
    // Groups carry these addresses in their profiles: browsers and phones alike must reach them.
    await hosts.api.register(staticFiles, {
      root: fileURLToPath(new URL('../../public/pictures/', import.meta.url)),
      prefix: '/pictures/',
      decorateReply: false,
    });
    hosts.api.get<{ Querystring: { currentVersionCode?: string } }>(
      '/api/app-version/check',
      ({ query }) => {
        const hasUpdate = versionCode > Number(query.currentVersionCode ?? 0);
        return ok({
          hasUpdate,
          forceUpdate: false,
          ...(hasUpdate && { version }),
        });
      },
    );
  },
};
