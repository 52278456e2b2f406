import { beforeEach, describe, expect, it, vi } from 'vitest';
import { StoreName } from '@/platform/im/constants';
import { TUIChatEngine, TUIStore } from '@/platform/im/engine';
import type { IMMessage } from '@/platform/im/models';
import { markerReachedInMessages, newestMessageMarker, reachedLowerBound } from './messageMarkers';
import {
  alignCurrentConversationLatest,
  beginHistoryLoadInFlight,
  captureConversationAnchor,
  endHistoryLoadInFlight,
  isLatestSyncInFlight,
  mergeMissingLatestMessagesIntoStore,
  mergePageIntoCurrentConversation,
  readChatStoreMessageList,
  subscribeLatestSyncBecameIdle,
} from './paging';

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
const shown = () => readChatStoreMessageList().map(({ sequence }) => sequence);

/** A history of 60, given out in pages of 20. */
const getMessageList = vi.fn(async ({ nextReqMessageID }: { nextReqMessageID?: string }) => {
  const end = nextReqMessageID ? Number(nextReqMessageID) : 60;
  const start = Math.max(1, end - 19);
  return {
    data: {
      messageList: range(start, end),
      nextReqMessageID: start > 1 ? String(start - 1) : '',
      isCompleted: start === 1,
    },
  };
});

beforeEach(() => {
  getMessageList.mockClear();
  vi.spyOn(TUIChatEngine, 'getContext').mockReturnValue({
    chat: { isReady: () => true, getMessageList } as never,
  });
  TUIStore.update(StoreName.CONV, 'currentConversationID', ID);
  TUIStore.update(StoreName.CHAT, 'messageList', range(1, 5));
});

describe('missed messages', () => {
  it('are all fetched, however many pages, and join the list once and in order', async () => {
    // The newest one came in live, while those before it were still missing.
    TUIStore.update(StoreName.CHAT, 'messageList', [...range(1, 5), message(60)]);
    const { updatedStore } = await alignCurrentConversationLatest(ID);
    expect(updatedStore).toBe(true);
    expect(shown()).toEqual(range(1, 60).map(({ sequence }) => sequence));
    const again = await alignCurrentConversationLatest(ID);
    expect(again.skipWriteReason).toBe('none-missing');
  });

  it('never reach a conversation that is no longer open', () => {
    const result = mergeMissingLatestMessagesIntoStore('C2Cbo', range(6, 7));
    expect(result.skipWriteReason).toBe('not-current');
    expect(shown()).toHaveLength(5);
  });

  it('wait until the open list has loaded its older messages', async () => {
    beginHistoryLoadInFlight(ID);
    expect(mergeMissingLatestMessagesIntoStore(ID, range(6, 6)).skipWriteReason).toBe(
      'history-inflight',
    );
    const merging = mergePageIntoCurrentConversation(ID, range(6, 6));
    endHistoryLoadInFlight(ID);
    expect((await merging).updatedStore).toBe(true);
  });

  it('are asked for by one at a time, and the end is told once', async () => {
    const idle = vi.fn();
    const end = subscribeLatestSyncBecameIdle(idle);
    getMessageList.mockRejectedValueOnce(new Error('offline'));
    const [first, second] = [
      alignCurrentConversationLatest(ID),
      alignCurrentConversationLatest(ID),
    ];
    await expect(first).rejects.toThrow('offline');
    await second;
    expect([idle.mock.calls.length, isLatestSyncInFlight(ID)]).toEqual([2, false]);
    end();
  });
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
