import { SignClient } from '@walletconnect/sign-client';

type Answer = (method: string, params: unknown[]) => Promise<unknown>;

/** A wallet app that is reached over a relay, and agrees to everything. */
export class SessionWallet {
  /** The networks that it was offered last. */
  offered: string[] = [];
  /** The networks that the wallet accepts; an empty list stands for all that it is offered. */
  taken: string[] = [];
  ended = 0;
  private constructor(private readonly client: Awaited<ReturnType<typeof SignClient.init>>) {}

  static async start(relayUrl: string, address: string, answer: Answer): Promise<SessionWallet> {
    const kept = new Map<string, unknown>();
    const client = await SignClient.init({
      ...{ relayUrl, projectId: 'b'.repeat(32), logger: 'silent', telemetryEnabled: false },
      metadata: {
        name: 'Purse',
        description: '',
        url: 'http://localhost',
        icons: [],
        redirect: { native: 'purse://' },
      },
      storage: {
        getKeys: async () => [...kept.keys()],
        getEntries: async <T>() => [...kept.entries()] as [string, T][],
        getItem: async <T>(key: string) => kept.get(key) as T,
        setItem: async (key, value) => void kept.set(key, structuredClone(value)),
        removeItem: async (key) => void kept.delete(key),
      },
    });
    const wallet = new SessionWallet(client);
    client.on('session_proposal', ({ id, params }) => {
      const {
        chains = [],
        methods,
        events,
      } = params.optionalNamespaces.eip155 ?? { methods: [], events: [] };
      wallet.offered = chains;
      const taken = wallet.taken.length ? wallet.taken : chains;
      const accounts = taken.map((chain) => `${chain}:${address}`);
      const namespaces = { eip155: { accounts, chains: taken, methods, events } };
      // On a slow machine, apps send a proposal twice, and only one can be approved.
      client.approve({ id, namespaces }).catch(() => undefined);
    });
    client.on('session_request', async ({ topic, id, params: { request } }) => {
      const result = await answer(request.method, request.params);
      const response = { id, jsonrpc: '2.0', result };
      // The answer fails if the app has signed out meanwhile.
      await client.respond({ topic, response }).catch(() => undefined);
    });
    client.on('session_delete', () => void (wallet.ended += 1));
    return wallet;
  }

  /** Takes the link by which an app opens it. */
  pair = (link: URL) => this.client.pair({ uri: link.searchParams.get('uri') ?? String(link) });
  end = () => this.client.core.relayer.transportClose();
}
