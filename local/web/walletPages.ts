import type { FastifyInstance } from 'fastify';
import type { LocalContext } from '@/local/service';
import { seededPeople } from '@/local/seed/people';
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

type Document = (language: string, title: string, body: string) => string;

/**
 * The pages that a wallet app opens in its own browser. They ask the wallet that this browser announces, and
 * where there is none the test wallet, which holds the keys of everybody who lives here.
 */
export function registerWalletPages(
  server: FastifyInstance,
  { settings, chains }: LocalContext,
  document: Document,
) {
  const wallet = openTestWallet(settings.dataFolder);
  const request = createWalletRequests(wallet, chains);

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

  const accounts = ['okx', 'tp', 'binance', ...seededPeople.map(({ key }) => key)].map((name) => ({
    name,
    address: wallet.accountOf(name).address,
    solana: wallet.solanaAccountOf(name).address,
  }));
  server.get('/pages/accounts', () => accounts);
  /** To copy an address from, as from any wallet. */
  server.get('/wallet', (_request, reply) => {
    const rows = accounts.map(
      ({ name, address, solana }) => `<h2>${name}</h2><p>${address}<br>Solana: ${solana}</p>`,
    );
    const body = `<h1>Test wallet</h1>${rows.join('')}`;
    return reply.type('text/html').send(document('en', 'Test wallet', body));
  });
  // The app's own page may ask this wallet too.
  server.options('/pages/wallet', (_request, reply) =>
    reply.header('Access-Control-Allow-Headers', 'Content-Type').send(),
  );
  server.post('/pages/wallet', async ({ body }) => {
    try {
      return { result: await request(body) };
    } catch (error) {
      const code = error instanceof WalletRefusal ? error.code : -32603;
      return { error: { code, message: error instanceof Error ? error.message : String(error) } };
    }
  });
}
