/*
 * Checks what is remembered of an own message that has not arrived, from the pure rule up to the
 * running module with its storage, chat events and file copies. The later cases hand a message to
 * TUIChatService.show, expect the failures of the signed-in account to hear of it, and then look
 * at failedSends or at what restoreFailedSends would put back. Signing out and in again plays the
 * part of a restart, because the failures are held in memory per account. Storage, stores and
 * account are shared by the cases, so the set-up has to empty them in a fixed order.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { openConversationSource } from '@/chat/messages/openConversationSource';
import { notifyChatChanged } from '@/foundation/chat/chatClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import { notifySessionObservers } from '@/foundation/session/sessionObservers';
import type { AuthData } from '@/foundation/session/session.types';
import { deviceFiles } from '@/platform/files/deviceFiles';
import { ChatError } from '@/platform/im/client/chatError';
import { createChatEvents } from '@/platform/im/client/chatEvents';
import type { IMChat } from '@/platform/im/client/chat.types';
import { EVENT, StoreName } from '@/platform/im/constants';
import { TUIChatEngine, TUIChatService, TUIStore } from '@/platform/im/engine';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import type { IMMessage, MessageStatus } from '@/platform/im/models/messages';
import { nextSendFailure, type SendFailureRecord } from './sendFailureRules';
import { failedSends, restoreFailedSends } from './sendFailures';
import { checkSendBlock } from './sendBlock';
import { chatSendGuardNotice, showChatSendGuardNotice } from './sendGuardNotice';
import { extractBlacklistErrorFromMessage, extractMuteErrorFromMessage } from './sendRefusals';

const CHAT = 'C2Cleo';
/**
 * Sent by maya, the account most cases sign in, since a message from anybody else is ignored. The
 * overrides come last and so win over the defaults.
 */
const message = (status: MessageStatus, more: Partial<IMMessage> = {}) =>
  ({
    ID: 'm1',
    conversationID: CHAT,
    flow: 'out',
    from: 'maya',
    type: 'TIMTextElem',
    payload: { text: 'Wait for me' },
    status,
    time: 1,
    ...more,
  }) as IMMessage;

describe('what is remembered of an own message', () => {
  // Failed at 500, before the 1000 that the cases below use as now, so its reason may be carried
  // over.
  const failed = (reason?: SendFailureRecord['reason']): SendFailureRecord => ({
    failAtMs: 500,
    ...(reason && { reason }),
    message: message('fail'),
  });
  // A message on its way gets 1000 + 15,000 = 16,000 and a fresh timeout, even if the peer had
  // refused it before. A failed one keeps the earlier time, min(500, 1000) = 500, and its old
  // reason unless a new refusal replaces it.
  it.each([
    ['on its way', undefined, 'unSend', undefined, 16_000, 'timeout'],
    ['refused', undefined, 'fail', undefined, 1000, undefined],
    ['refused by the peer', failed(), 'fail', 'blacklist', 500, 'blacklist'],
    ['refused again, without a reason', failed('muted'), 'fail', undefined, 500, 'muted'],
    ['sent again', failed('blacklist'), 'unSend', undefined, 16_000, 'timeout'],
    [
      'taken by the service though not by the peer',
      failed('blacklist'),
      'success',
      undefined,
      500,
      'blacklist',
    ],
  ] as const)('%s', (_name, known, status, refusal, failAtMs, reason) => {
    const next = nextSendFailure(known, message(status), { now: 1000, refusal });
    expect(next).toMatchObject({ failAtMs, message: { status: 'fail' } });
    // Compared by itself, because a missing reason must be seen as missing.
    expect(next?.reason).toBe(reason);
  });

  // Success removes the record for these two; a known refusal by the peer would survive it, as the
  // last row above shows.
  it.each([failed(), failed('timeout')])('delivered, late or not: nothing', (known) => {
    expect(nextSendFailure(known, message('success'), { now: 1000 })).toBeUndefined();
  });
});

// A code decides alone, so the 500 stays unrecognised although its text speaks of muting. Words
// count where there is no code, and "commuter" must not match for the "mute" inside it.
it.each([
  ['a code', new ChatError(10017, 'no'), 'muted'],
  ['a code, whatever the words', new ChatError(500, 'You are muted'), ''],
  ['words alone', new Error('You are muted in this group'), 'muted'],
  ['Chinese words', new Error('您已被对方拉黑'), 'blacklist'],
  ['words that only look alike', new Error('The commuter line is down'), ''],
])('a refusal is known by %s', (_by, _error, reason) => {
  const refused = message('fail', { _error });
  // Both extractors are asked each time, so an error claimed by both fails too. A miss has to be
  // false itself, as toEqual tells false from undefined in an array.
  expect([
    extractMuteErrorFromMessage(refused) && 'muted',
    extractBlacklistErrorFromMessage(refused) && 'blacklist',
  ]).toEqual([reason === 'muted' && 'muted', reason === 'blacklist' && 'blacklist']);
});

describe('unsent messages', () => {
  // An empty id signs out. The reference changes before the observers are told, so whoever reads
  // it on the notice finds the new account.
  const signIn = (userId: string) => {
    currentAuthRef.current = userId ? ({ im: { userId } } as AuthData) : null;
    notifySessionObservers(currentAuthRef.current, 'changed');
  };
  const tell = (sent: IMMessage) => TUIChatService.show([sent]);
  // Replaces show, so that what is put back isn't heard as a new send. Nothing counts as listed,
  // so all stored messages of CHAT are reported, but none of other chats. It needs no wait before
  // it, since the restore itself waits for loading.
  const restored = async () => {
    const show = vi.spyOn(TUIChatService, 'show').mockReturnValue();
    await restoreFailedSends(CHAT, () => false);
    const found = show.mock.calls.flatMap(([messages]) => messages.map(({ ID }) => ID));
    show.mockRestore();
    return found;
  };
  // Longer than the 300 ms save delay; the async form also lets pending promises run.
  const settle = () => vi.advanceTimersByTimeAsync(1000);

  // Signs out and waits before clearing the storage: a save still pending from the previous case
  // would otherwise land in the emptied storage and be loaded for maya.
  beforeEach(async () => {
    vi.useFakeTimers();
    signIn('');
    await settle();
    localStorage.clear();
    signIn('maya');
    await settle();
  });
  afterEach(() => void vi.useRealTimers());

  it('fail after fifteen seconds without an answer, and no longer once they arrive', async () => {
    tell(message('unSend'));
    await vi.advanceTimersByTimeAsync(14_000);
    // Progress moves the deadline from 15 s to 14 + 15 = 29 s. At 28 s nothing has failed yet; the
    // next settle reaches 29 s exactly, which counts as failed.
    tell(message('unSend', { progress: 0.5 }));
    await vi.advanceTimersByTimeAsync(14_000);
    expect(failedSends.get().size).toBe(0);
    await settle();
    expect([...failedSends.get()]).toEqual([['m1', 'timeout']]);
    tell(message('success'));
    expect(failedSends.get().size).toBe(0);
    await settle();
    signIn('');
    signIn('maya');
    expect(await restored()).toEqual([]);
  });

  it('are none when the history has them: the app ended before it heard so', async () => {
    tell(message('fail'));
    await settle();
    // The history now says delivered while the stored record still says failed. Loading compares
    // the two and drops the record, which has no blacklist reason to keep it.
    const found = vi.spyOn(TUIStore, 'getMessageModel');
    found.mockReturnValue(message('success') as ChatMessage);
    signIn('');
    signIn('maya');
    await settle();
    found.mockRestore();
    expect([failedSends.get().size, await restored()]).toEqual([0, []]);
  });

  it('come back after a restart, for whoever wrote them', async () => {
    tell(message('fail'));
    // No wait is needed before the switch, as a message with status fail is saved at once and not
    // after the delay.
    signIn('cleo');
    await settle();
    expect([await restored(), failedSends.get().size]).toEqual([[], 0]);
    signIn('maya');
    await settle();
    expect(await restored()).toEqual(['m1']);
  });

  it('come back only into an open chat, which knows what is still on its way', async () => {
    tell(message('unSend'));
    await settle();
    const show = vi.spyOn(TUIChatService, 'show').mockReturnValue();
    const missed = vi.spyOn(TUIChatService, 'align').mockResolvedValue();
    const chat = openConversationSource(CHAT);
    await chat.align?.();
    expect(show).not.toHaveBeenCalled();
    // The same call restores nothing until CHAT is the current conversation. The value is reset
    // below because the store outlives this case.
    TUIStore.update(StoreName.CONV, 'currentConversationID', CHAT);
    await chat.align?.();
    expect(show).toHaveBeenCalled();
    TUIStore.update(StoreName.CONV, 'currentConversationID', '');
    for (const spy of [show, missed]) spy.mockRestore();
  });

  it('clear the notice that nothing can be sent once they arrive, and no old one does', () => {
    showChatSendGuardNotice('not-friend', CHAT);
    // No record of m1 exists, so its success is taken for news of an old message and leaves the
    // notice alone. m2 is recorded as unsent first, and its arrival then clears the notice.
    tell(message('success', { isPeerRead: true }));
    expect(chatSendGuardNotice.get()).not.toBeNull();
    for (const status of ['unSend', 'success'] as const) tell(message(status, { ID: 'm2' }));
    expect(chatSendGuardNotice.get()).toBeNull();
  });

  it('keep no other chat from saying that nothing can be sent there', async () => {
    const checkFriend = async () => ({ data: { successUserIDList: [{ relation: 'none' }] } });
    const context = vi.spyOn(TUIChatEngine, 'getContext');
    context.mockReturnValue({ chat: { checkFriend } as unknown as IMChat });
    TUIStore.update(StoreName.CONV, 'currentConversationID', 'C2Ctom');
    // Not awaited yet, so that the delivery in CHAT falls into the running check of the other chat
    // and must not cancel its result.
    const looking = checkSendBlock();
    for (const status of ['unSend', 'success'] as const) tell(message(status));
    await looking;
    expect(chatSendGuardNotice.get()).toMatchObject({ reason: 'not-friend' });
    TUIStore.update(StoreName.CONV, 'currentConversationID', '');
    context.mockRestore();
  });

  it('go with the history of their chat, and only with that', async () => {
    const { emit, ...events } = createChatEvents();
    const context = vi.spyOn(TUIChatEngine, 'getContext');
    context.mockReturnValue({ chat: events as unknown as IMChat });
    // Announced once the mock is in place, so that the chat listeners can move to these events;
    // the second call at the end lets them go back.
    notifyChatChanged();
    tell(message('fail'));
    tell(message('fail', { ID: 'm2', conversationID: 'C2Ctom' }));
    // With IDs, single messages were deleted and the failures stay. Without IDs the whole history
    // is gone, and the failed messages of that conversation go with it.
    emit(EVENT.MESSAGE_DELETED, { data: { conversationID: CHAT, IDs: ['m0'] } });
    await settle();
    expect([...failedSends.get().keys()]).toEqual(['m1', 'm2']);
    emit(EVENT.MESSAGE_DELETED, { data: { conversationID: CHAT, upTo: 3 } });
    await settle();
    expect([...failedSends.get().keys()]).toEqual(['m2']);
    expect(await restored()).toEqual([]);
    context.mockRestore();
    notifyChatChanged();
  });

  it('leave copies of their files behind at the sign-out only if they have not arrived', async () => {
    // The polls below wait in real time for the save and the file work that follows it.
    vi.useRealTimers();
    const folder = `${deviceFiles.cacheFolder}vorna-unsent/maya/`;
    const copied = vi.spyOn(deviceFiles, 'download');
    copied.mockImplementation(({ to }) => deviceFiles.write(to, 'a picture'));
    const localFile = { uri: 'blob:picture' };
    for (const ID of ['m1', 'm2']) tell(message('unSend', { ID, localFile }));
    await expect.poll(() => deviceFiles.foldersIn(folder)).toEqual(['m1', 'm2']);
    tell(message('success', { localFile }));
    // Ending the account first stores the pending removal of m1 and then tidies up by the stored
    // record, so m2 keeps its folder.
    signIn('');
    await expect.poll(() => deviceFiles.foldersIn(folder)).toEqual(['m2']);
    copied.mockRestore();
  });

  it('are taken over from the record that everybody shared, each to its owner', async () => {
    signIn('');
    const entry = (from: string) => ({ failAtMs: 1, message: message('fail', { ID: from, from }) });
    // The broken entry c must not hinder the others. Maya's sign-in takes out a and has to write b
    // back, or cleo would find nothing.
    const shared = { a: entry('maya'), b: entry('cleo'), c: { failAtMs: 'soon' } };
    localStorage.setItem('vorna_send_failure_v1', JSON.stringify({ v: 1, failures: shared }));
    for (const [userId, found] of [
      ['maya', ['maya']],
      ['cleo', ['cleo']],
    ] as const) {
      signIn(userId);
      await settle();
      expect(await restored()).toEqual(found);
    }
  });

  it('stay stored when the store could not be read for a moment', async () => {
    tell(message('fail'));
    await settle();
    signIn('');
    const read = vi.spyOn(Storage.prototype, 'getItem').mockImplementation(() => {
      throw new Error('busy');
    });
    signIn('maya');
    await settle();
    read.mockRestore();
    // m1 is unknown in memory now. Saving m2 reads the record again and keeps entries it had not
    // loaded, so m1 must survive and come first.
    tell(message('fail', { ID: 'm2' }));
    await settle();
    signIn('');
    signIn('maya');
    await settle();
    expect(await restored()).toEqual(['m1', 'm2']);
  });
});
