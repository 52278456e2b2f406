import { beforeEach, describe, expect, it, vi } from 'vitest';
import { cardFinder } from '@/chat/kinds/cards/cardKind';
import { provideCard } from '@/chat/kinds/cards/cardTable';
import { placementOf } from '@/chat/kinds/kindTable';
import { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import { liveCard } from './liveCard';
import { sendLiveChatMessage } from './sendShareCard';
import { buildLiveCardPayload, parseLiveCardPayload, parseReplayCardPayload } from './shareCards';

const service = vi.hoisted(() => ({ send: vi.fn(), chat: vi.fn() }));
vi.mock('@/foundation/chat/chatClient', () => ({ waitForIMChat: service.chat }));
vi.mock('@/platform/im/engine', async (original) => ({
  ...(await original<object>()),
  TUIChatService: { sendCustomMessage: service.send },
}));

it.each([
  ['a number', 'bare', 3],
  ['what breaks its reader', 'bubble', { toString: 1 }],
])('a shared live named by %s lies in the chat as: %s', (_what, placement, sessionId) => {
  provideCard('live', cardFinder(liveCard));
  const data = JSON.stringify({ elemType: 'live', sessionId });
  const payload = { data, description: '', extension: '' };
  const message = { type: TYPES.MSG_CUSTOM, from: 'ann', payload } as IMMessage;
  expect(placementOf(message)).toBe(placement);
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
