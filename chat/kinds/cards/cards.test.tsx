import { describe, expect, it } from 'vitest';
import { t } from '@/foundation/i18n/texts';
import { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import { placementOf, previewOf, wordsOfMessage } from '@/chat/kinds/kindTable';
import { readCallRecord } from './callRecord';
import { cardFinder } from './cardKind';
import { provideCard } from './cardTable';

const message = (data: object, from = 'ann', description = '') =>
  ({
    type: TYPES.MSG_CUSTOM,
    from,
    payload: { data: JSON.stringify(data), description, extension: '' },
  }) as IMMessage<typeof TYPES.MSG_CUSTOM>;
/** Throws when somebody takes it for a text. */
const noText = { toString: 1 };
const receipt = { businessID: 'vorna_wallet_receive', amount: 1 };

describe('a card', () => {
  it.each([
    ['a changed announcement', message({ businessID: 'vorna_group_announcement' }), 'line'],
    ['an unknown one', message({ businessID: 'poll' }, 'ann', 'Vote!'), 'bubble'],
    ['one of a broken kind', message({ businessID: noText }), 'bubble'],
    ['a forged notice', message({ businessID: 'vorna_ix_notice', version: 1 }), 'bubble'],
  ] as const)('lies in the chat as %s does', (_what, card, placement) => {
    expect(placementOf(card)).toBe(placement);
  });

  it('without a name of its own is quoted and found by its description', () => {
    expect(wordsOfMessage(message({ elemType: 'live' }, 'ann', 'Harbour'), t)).toBe('Harbour');
    expect(wordsOfMessage(message({ elemType: 'live' }), t)).toBe(t('preview.system'));
  });

  it('of a later room takes its place, and counts from Vorna alone where it must', () => {
    expect(previewOf(message(receipt, 'administrator'), t)).toBe(t('preview.receiveNotice'));
    expect(previewOf(message(receipt, 'mallory'), t)).toBe(t('preview.system'));
    const card = cardFinder({
      read: ({ amount }) => (amount === 1 ? 'one' : null),
      isFromVornaOnly: true,
      placement: 'bare',
      Element: () => null,
      preview: (amount) => amount,
    });
    provideCard('walletReceipt', card);
    expect(previewOf(message(receipt, 'administrator'), t)).toBe('one');
    expect(placementOf(message(receipt, 'mallory'))).toBe('bubble');
  });
});

it.each([
  [{ businessID: 'tuicall' }, 'canceled by hangup', 'call.hangup'],
  [{ businessID: 'av_call' }, '', 'call.hangup'],
  [{ businessID: 'av_call' }, '对方已取消', 'call.canceled'],
  [{ kind: 'audio' }, 'Missed call', 'call.missedVoice'],
  [{ kind: 'x' }, '无应答', 'call.missedCall'],
  [{ callerImUserId: 'ann' }, '', 'call.callMessage'],
  [{ businessID: 'poll' }, 'Vote!', null],
])('%j, "%s", is the record of a call: %s', (card, description, key) => {
  expect(readCallRecord(card, message(card, 'ann', description))).toBe(key);
});
