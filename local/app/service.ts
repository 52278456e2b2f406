import { ok } from '@/local/api/answers';
import type { Service } from '@/local/service';
import { registerAppHost } from './appHost';
import { release } from './release';

export const app: Service = {
  async register(hosts, { settings }) {
    await registerAppHost(hosts.app, settings);
    hosts.api.get<{ Querystring: { currentVersionCode?: string } }>(
      '/api/app-version/check',
      ({ query }) => {
        const hasUpdate = release.versionCode > Number(query.currentVersionCode ?? 0);
        return ok({
          hasUpdate,
          forceUpdate: false,
          ...(hasUpdate && { version: release.version }),
        });
      },
    );
  },
};
