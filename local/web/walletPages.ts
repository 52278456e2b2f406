import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import { onlyFromHere } from '@/local/api/fromHere';
import type { LocalContext } from '@/local/service';
import { NETWORKS, TOKENS } from '@/local/wallet/networks';
import { createTestAccounts } from '@/local/wallet/testAccounts';
import { openTestWallet } from '@/local/wallet/testWallet';
import { createWalletRequests, WalletRefusal } from '@/local/wallet/walletRequests';

/** What each page asks of the wallet, and the link by which it returns. */
const PAGES = {
  'okx-login-bridge': ['login', 'vorna://okx/login'],
  'okx-wallet-bind-bridge': ['bind', 'vorna://okx/bind'],
  'okx-wallet-sign-bridge': ['sign', 'vorna://okx/sign'],
  'wallet-browser-login': ['login', 'vorna://wallet/login'],
  'wallet-browser-bind': ['bind', 'vorna://wallet/bind'],
  'wallet-browser-sign': ['sign', 'vorna://wallet/sign'],
} as const;

const WALLETS = new Map([
  ['okx', 'OKX Wallet'],
  ['tp', 'TokenPocket'],
]);

const offerQuery = z.object({
  before: z.string().max(40).optional(),
  wish: z.string().max(40).optional(),
  isNew: z.string().optional(),
});

type Document = (language: string, title: string, body: string) => string;

/**
 * The pages that a wallet app opens in its own browser. They ask the wallet that this browser announces, and
 * where there is none the test wallet, which holds the keys of everybody who lives here.
 */
export function registerWalletPages(
  server: FastifyInstance,
  context: LocalContext,
  document: Document,
) {
  const { settings, chains } = context;
  const wallet = openTestWallet(settings.dataFolder);
  const accounts = createTestAccounts(context, wallet);
  const request = createWalletRequests(wallet, chains, accounts.endow);

  for (const [page, [kind, back]] of Object.entries(PAGES)) {
    server.get<{ Querystring: { wallet?: string; _vornaLang?: string } }>(
      `/${page}.html`,
      ({ query }, reply) => {
        const name = WALLETS.get(query.wallet ?? 'okx') ?? 'Wallet';
        const isChinese = query._vornaLang === 'zh';
        const text = isChinese ? '请在钱包中确认' : 'Confirm in your wallet';
        const body =
          `<div class="wallet" data-kind="${kind}" data-back="${back}" data-api="${settings.apiOrigin}">` +
          `<h1>${name}</h1><p>${text}</p></div><script type="module" src="/pages/bridge.js"></script>`;
        return reply.type('text/html').send(document(isChinese ? 'zh' : 'en', name, body));
      },
    );
  }

  server.get('/pages/accounts', { onRequest: onlyFromHere }, ({ query }) => {
    const { before, wish, isNew } = offerQuery.parse(query);
    const offer = accounts.offer({ before, wish, isNew: isNew === '1' });
    return { ...offer, networks: NETWORKS, tokens: TOKENS };
  });
  /** Lists the accounts of the test wallet, to copy an address from. */
  server.get('/wallet', { onRequest: onlyFromHere }, (_request, reply) => {
    const rows = accounts
      .list()
      .map(
        ({ name, number, address, solana }) =>
          `<h2>${number ? `Account ${number}` : name}</h2>` +
          `<p>${address}</p><p>Solana: ${solana}</p>`,
      );
    const body = `<h1>Test wallet</h1>${rows.join('')}`;
    return reply.type('text/html').send(document('en', 'Test wallet', body));
  });
  // The app's own page may ask this wallet too.
  server.options('/pages/wallet', (_request, reply) =>
    reply.header('Access-Control-Allow-Headers', 'Content-Type').send(),
  );
  server.post('/pages/wallet', { onRequest: onlyFromHere }, async ({ body }) => {
    try {
      return { result: await request(body) };
    } catch (error) {
      const code = error instanceof WalletRefusal ? error.code : -32603;
      return { error: { code, message: error instanceof Error ? error.message : String(error) } };
    }
  });
}
