/*
 * Checks which cards count as a received payment and how a payment's time is shown.
 */
import { expect, it } from 'vitest';
import { formatWalletReceiveTime, parseWalletReceiveMessagePayload } from './walletReceipt';

/**
 * Parses as it stands, so a row below that gives null does so through the one field it changes. It
 * has no chainName, so chainId 56 is shown as "56".
 */
const card = {
  BusinessId: 'VORNA_WALLET_RECEIVE',
  amount: '0.50',
  symbol: 'USDT',
  chainId: 56,
  fromAddress: '0xabc',
  txHash: '0x1',
};

it.each([
  [
    'shows the amount as sent, and the chain’s id without a name',
    {},
    { amount: '0.50', chainName: '56' },
  ],
  ['takes a number', { amount: 12 }, { amount: '12' }],
  ['needs its hash', { txHash: ' ' }, null],
  ['needs its own mark', { BusinessId: ' vorna_wallet_receive' }, null],
])('a receipt %s', (_what, change, expected) => {
  const receipt = parseWalletReceiveMessagePayload({ ...card, ...change });
  if (expected) expect(receipt).toMatchObject(expected);
  else expect(receipt).toBeNull();
});

// The last text has no offset, so it is read in the runtime's zone and printed in the one that
// timeZone gives.
it.each([
  ['', '—'],
  ['soon', 'soon'],
  ['2026-05-12T08:03:59', '2026-05-12 08:03'],
])('the time "%s" reads "%s"', (text, shown) => expect(formatWalletReceiveTime(text)).toBe(shown));
