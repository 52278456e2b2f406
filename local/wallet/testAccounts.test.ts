/*
 * Runs the accounts page and the wallet page against one set of test services, so wallets offered,
 * bound and funded in earlier steps affect the later ones. It checks that newcomers get separate
 * wallets, that a used wallet is found again, and that the list stays short.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServices } from '@/local/testServices';

let services: Awaited<ReturnType<typeof startTestServices>>;
beforeAll(async () => {
  services = await startTestServices();
});
afterAll(() => services.end());

interface Offer {
  own: string;
  accounts: { name: string; address: `0x${string}`; isBound: boolean }[];
}
const offer = async (query: Record<string, string>) => {
  const address = `${services.settings.webOrigin}/pages/accounts?${new URLSearchParams(query)}`;
  return (await (await fetch(address)).json()) as Offer;
};

it('each newcomer is offered a wallet that nobody has, with money in it', async () => {
  const { context, settings } = services;
  const owned: string[] = [];
  for (const at of [1, 2, 3, 4, 5]) {
    const account = context.accounts.create({ name: `Newcomer ${at}`, email: `${at}@example.com` });
    const { own, accounts } = await offer({ wish: 'okx', isNew: '1' });
    const address = accounts.find(({ name }) => name === own)?.address ?? '0x';
    expect(context.gate.wallets.ownerOf(address)).toBeUndefined();
    // Two may add theirs at the same time.
    expect(owned).not.toContain(own);
    owned.push(own);
    // Only newcomers 1, 3 and 5 bind theirs. Wallets 2 and 4 are merely offered, yet must not be
    // offered again.
    if (at % 2) context.gate.wallets.bind(account, address, 'okx');
  }
  const last = owned.at(-1) ?? '';
  const sign = { method: 'personal_sign', params: ['Hello'], account: last };
  const request = {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(sign),
  };
  await fetch(`${settings.webOrigin}/pages/wallet`, request);
  await fetch(`${settings.webOrigin}/pages/wallet`, request);
  // Without isNew, the wallet named in before must come back as the page's own choice.
  const { own, accounts } = await offer({ before: last });
  expect(own).toBe(last);
  const address = accounts.find(({ name }) => name === last)?.address;
  const harbor = (await context.chains.open()).get(31337);
  const coins = await harbor?.request<string>('eth_getBalance', [address, 'latest']);
  // After two identical signing requests the balance must be exactly 25 × 10^17 wei, which is 2.5
  // coins.
  expect(BigInt(coins ?? 0)).toBe(25n * 10n ** 17n);
  // Any page can ask: a million accounts would hold up everybody.
  expect((await offer({ before: 'wallet 999999' })).accounts.length).toBeLessThan(50);
  // A hundred more newcomers must not make the list grow by one entry each.
  for (let page = 0; page < 100; page += 1) await offer({ isNew: '1' });
  expect((await offer({ isNew: '1' })).accounts.length).toBeLessThan(80);
});
