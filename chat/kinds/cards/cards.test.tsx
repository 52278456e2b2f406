import { beforeEach, describe, expect, it, vi } from 'vitest';
import { t } from '@/foundation/i18n/texts';
import { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models';
import { placementOf, previewOf } from '../kindTable';
import { readCallRecord } from './callRecord';
import { cardFinder } from './cardKind';
import { provideCard } from './cardTable';
import { sendLiveChatMessage } from './sendShareCard';
import { buildLiveCardPayload, parseLiveCardPayload, parseReplayCardPayload } from './shareCards';

const service = vi.hoisted(() => ({ send: vi.fn(), chat: vi.fn() }));
vi.mock('@/foundation/chat/chatService', () => ({ waitForIMChat: service.chat }));
vi.mock('@/platform/im/engine', async (original) => ({
  ...(await original<object>()),
  TUIChatService: { sendCustomMessage: service.send },
}));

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
    ['a shared live room', message({ elemType: 'live', sessionId: 3 }), 'bare'],
    ['a changed announcement', message({ businessID: 'vorna_group_announcement' }), 'line'],
    ['an unknown one', message({ businessID: 'poll' }, 'ann', 'Vote!'), 'bubble'],
    ['one made to break its reader', message({ elemType: 'live', sessionId: noText }), 'bubble'],
    ['one of a broken kind', message({ businessID: noText }), 'bubble'],
    ['a forged notice', message({ businessID: 'vorna_ix_notice', version: 1 }), 'bubble'],
  ] as const)('lies in the chat as %s does', (_what, card, placement) => {
    expect(placementOf(card)).toBe(placement);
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
  [parseLiveCardPayload, { elemType: ' live ', sessionId: 123 }, { sessionId: '123' }],
  [parseLiveCardPayload, { elemType: 'LIVE', sessionId: '1' }, null],
  [parseReplayCardPayload, { elemType: 'replay', replayId: 123 }, null],
  [
    parseReplayCardPayload,
    { elemType: 'replay', replayId: 'r', durationSec: 9 },
    { durationSec: 9 },
  ],
])('%o reads %j as %j', (read, card, expected) => {
  if (expected) expect(read(card)).toMatchObject(expected);
  else expect(read(card)).toBeNull();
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

describe('sharing a live room', () => {
  const payload = buildLiveCardPayload({ sessionId: ' s1 ', title: ' ', hostName: '' });
  const share = (toUserId: string) => sendLiveChatMessage({ toUserId, payload });
  beforeEach(() => vi.resetAllMocks());

  it('sends one card, even when the answer does not come', async () => {
    service.chat.mockResolvedValue({});
    service.send.mockRejectedValue(new Error('timeout'));
    await expect(share('bo')).rejects.toThrow('timeout');
    expect(service.send.mock.calls).toEqual([
      [
        {
          to: 'bo',
          conversationType: 'C2C',
          payload: {
            data: '{"elemType":"live","sessionId":"s1","title":""}',
            description: '正在直播',
            extension: '',
          },
        },
      ],
    ]);
  });

  it('says what is missing before anything is sent', async () => {
    await expect(share(' ')).rejects.toMatchObject({ reason: 'no-receiver' });
    await expect(share('bo')).rejects.toMatchObject({ reason: 'not-ready' });
    expect(service.send).not.toHaveBeenCalled();
  });
});
