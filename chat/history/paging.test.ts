import { beforeEach, describe, expect, it, vi } from 'vitest';
import { StoreName } from '@/platform/im/constants';
import { TUIChatService, TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models';
import { markerReachedInMessages, newestMessageMarker, reachedLowerBound } from './messageMarkers';
import { captureConversationAnchor, mergePageIntoCurrentConversation } from './paging';

const ID = 'C2Cann';
const message = (sequence: number) =>
  ({
    ID: `m${sequence}`,
    conversationID: ID,
    conversationType: 'C2C',
    type: 'TIMTextElem',
    payload: { text: String(sequence) },
    time: 1000 + sequence,
    sequence,
    status: 'success',
  }) as IMMessage;
const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_none, index) => message(from + index));

const show = vi.spyOn(TUIChatService, 'show').mockReturnValue();

beforeEach(() => {
  show.mockClear();
  TUIStore.update(StoreName.CONV, 'currentConversationID', ID);
  TUIStore.update(StoreName.CHAT, 'messageList', range(1, 5));
});

it.each([
  ['what the open list lacks', ID, range(4, 7), ['m6', 'm7'], null],
  ['nothing that it has', ID, range(2, 4), undefined, 'none-missing'],
  ['nothing of another conversation', 'C2Cbo', range(6, 7), undefined, 'not-current'],
])('merging adds %s', (_name, conversationID, page, added, reason) => {
  const { skipWriteReason } = mergePageIntoCurrentConversation(conversationID, page);
  expect(skipWriteReason).toBe(reason);
  expect(show.mock.calls[0]?.[0].map((message) => message.ID)).toEqual(added);
});

describe('markers', () => {
  it.each([
    ['the message itself', { messageID: 'm9' }, true],
    ['a message older than it', { messageID: 'gone', sequence: 9 }, true],
    ['only newer messages', { messageID: 'm2', sequence: 2 }, false],
    ['no marker', undefined, false],
  ])('a page with %s', (_name, marker, reached) => {
    expect(markerReachedInMessages(range(8, 12), marker)).toBe(reached);
  });

  it('mark nothing on an empty list', () => {
    expect(newestMessageMarker([message(3), message(9), message(4)])).toEqual({
      messageID: 'm9',
      sequence: 9,
    });
    const anchor = captureConversationAnchor('C2Cbo');
    expect(anchor.emptyAtCapture).toBe(true);
    expect(reachedLowerBound(range(1, 5), anchor)).toBe(false);
  });
});
