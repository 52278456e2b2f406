/*
 * Plugs the local chains into the API server: their tables, their RPC endpoints, and closing them
 * with the server. Where control is on, a route also holds the chains or lets them go.
 */
import { z } from 'zod';
import type { Service } from '@/local/service';
import { indexMigrations } from './chainIndex';
import { chainMigrations } from './localChain';
import { payerMigrations } from './payer';
import { registerRpcEndpoints } from './rpcEndpoints';

const holdForm = z.object({ isHeld: z.boolean() });

export const chain: Service = {
  migrations: [
    ...chainMigrations,
    ...indexMigrations,
    ...payerMigrations,
    { name: 'chain notes', sql: 'CREATE TABLE chain_notes (name TEXT PRIMARY KEY)' },
  ],
  register({ api }, { chains, settings }) {
    registerRpcEndpoints(api, chains);
    api.addHook('onClose', () => chains.close());
    if (!settings.control) return;
    api.post('/control/chains', async (request) => {
      const { isHeld } = holdForm.parse(request.body);
      // One call sets all chains alike; a body without a boolean isHeld fails before it reaches
      // any.
      for (const one of (await chains.open()).values()) one.hold(isHeld);
      return { isHeld };
    });
  },
};
