/*
 * Drives the client's connection against a fake socket, with the test playing the service and a
 * fake clock standing in for the waits. Each socket that the client opens lands in a shared list,
 * and the tests speak through the newest one: they sign it in, answer calls or break it. What the
 * client sent is read from the socket, and what it reported from a list of callbacks. Two failures
 * are told apart throughout: -2 for a call that never left, -3 for a change whose outcome is
 * unknown.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { createConnection } from './connection';
import type { ClientFrame, ServiceFrame } from '@/platform/im/protocol';
import type { Welcome } from '@/platform/streams/frames';

/** The service's end of every line that the client has opened, in order. */
class Line {
  /**
   * Shared by all tests, so it is emptied before each one; otherwise the newest line could belong
   * to an earlier test.
   */
  static all: Line[] = [];
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  onclose?: () => void;
  heard: ClientFrame[] = [];
  constructor() {
    Line.all.push(this);
  }
  send(text: string) {
    this.heard.push(JSON.parse(text) as ClientFrame);
  }
  /**
   * Reports nothing back: the client hears of an end only when a test calls `onclose` itself.
   */
  close() {}
  say(...frames: ServiceFrame[]) {
    for (const frame of frames) this.onmessage?.({ data: JSON.stringify(frame) });
  }
  /**
   * Opens the line and answers its login. The client must send that login while `onopen` runs, as
   * the first frame, because its id is read right after.
   */
  signIn(upTo: number, welcome: Welcome = { keepsKeys: true }) {
    this.onopen?.();
    const { id } = this.heard[0]!;
    this.say({ id, result: { userID: 'anna', upTo, isGap: false, ...welcome } });
  }
  /** The calls on this connection, without heartbeats. */
  asked() {
    return this.heard.map(({ call }) => call).filter((call) => call !== 'beat');
  }
  /**
   * Answers each call of this name heard so far, also those answered before. A call that is sent
   * later needs another answer.
   */
  answer(call: string) {
    for (const frame of this.heard) {
      if (frame.call === call) this.say({ id: frame.id, result: null });
    }
  }
}
const newest = () => Line.all.at(-1)!;
const event = (upTo: number): ServiceFrame => ({
  upTo,
  event: { type: 'blocked', userIDList: [] },
});

/**
 * Starts a client whose callbacks write into one list, so that tests can check their order as well
 * as their number.
 */
function connect(isOffline = false) {
  const told: string[] = [];
  const connection = createConnection({
    address: 'ws://service/im',
    WebSocket: Line as unknown as typeof WebSocket,
    login: { SDKAppID: 1, userID: 'anna', userSig: 'sig', deviceID: 'phone' },
    isOffline: () => isOffline,
    onSignedIn: () => told.push('signed in'),
    onLost: () => told.push('lost'),
    onEvent: ({ type }) => told.push(type),
    onRefused: ({ code }) => told.push(`refused ${code}`),
  });
  return { connection, told };
}

beforeEach(() => {
  vi.useFakeTimers();
  Line.all = [];
});
afterEach(() => void vi.useRealTimers());

// Both calls are still open when the line breaks. They must follow the new login in their old
// order, without the caller asking again.
it('asks again on the next line, in order', async () => {
  const { connection } = connect();
  newest().signIn(5);
  const asked = [connection.call('getFriends', null), connection.call('getGroups', null)];
  newest().onclose?.();
  await vi.advanceTimersByTimeAsync(300);
  newest().signIn(5);
  expect(newest().asked()).toEqual(['login', 'getFriends', 'getGroups']);
  newest().answer('getFriends');
  newest().answer('getGroups');
  await Promise.all(asked);
});

it('waits for the word of the service about a change that it may have made', async () => {
  const { connection } = connect();
  newest().signIn(5);
  const created = connection.call('createGroup', { name: 'Trip', type: 'Public' });
  // A change is held back until the line has proved alive. Without this answer `createGroup` would
  // not be sent, and the last frame heard would be another one.
  newest().answer('beat');
  await vi.advanceTimersByTimeAsync(0);
  const first = newest().heard.at(-1);
  expect(first).toMatchObject({ call: 'createGroup', key: expect.any(String) as string });
  newest().onclose?.();
  await vi.advanceTimersByTimeAsync(60_000);
  // After a minute of failed tries the newest line may have no open handler; signing in there
  // would find no login frame to answer.
  while (!newest().onopen) await vi.advanceTimersByTimeAsync(100);
  newest().signIn(5);
  // Under the same key, by which the service knows it.
  expect(newest().heard).toContainEqual(first);
  newest().answer('createGroup');
  await created;
});

// Repeating a change is harmless only if both services know keys: the one that may have made it
// and the one asked next. Each row lacks this on one side, so the call fails with -3 instead of
// being sent twice.
it.each<[string, Welcome, next: Welcome]>([
  ['has heard a change', {}, { keepsKeys: true }],
  ['comes after the one that has', { keepsKeys: true }, {}],
])('asks no second time where an older service %s', async (_name, welcome, next) => {
  const { connection } = connect();
  newest().signIn(5, welcome);
  const created = connection.call('createGroup', { name: 'Trip', type: 'Public' });
  // Attached before the line breaks, since the rejection comes while the clock advances and would
  // otherwise count as unhandled.
  const failed = expect(created).rejects.toMatchObject({ code: -3 });
  newest().answer('beat');
  await vi.advanceTimersByTimeAsync(0);
  newest().onclose?.();
  await vi.advanceTimersByTimeAsync(300);
  newest().signIn(5, next);
  await failed;
  expect(newest().asked()).toEqual(['login']);
});

// No heartbeat is answered here, so the change stays with the client for its 20 seconds. It fails
// with -2, and the caller may repeat it because the old line never got it.
it('leaves nothing on a dead line that could still happen after it has failed', async () => {
  const { connection } = connect();
  newest().signIn(5);
  const dead = newest();
  const created = connection.call('createGroup', { name: 'Trip', type: 'Public' });
  const failed = expect(created).rejects.toMatchObject({ code: -2 });
  await vi.advanceTimersByTimeAsync(20_000);
  await failed;
  expect(dead.asked()).toEqual(['login']);
});

// Closing doesn't wait for a heartbeat: the held change leaves first, as after the log-out it
// would come too late. No answer follows, hence -3, not -2.
it('lets a change go ahead of the log-out that follows it, and does not call it failed', async () => {
  const { connection } = connect();
  newest().signIn(5);
  const blocked = connection.call('block', { userIDList: ['bo'] });
  const unconfirmed = expect(blocked).rejects.toMatchObject({ code: -3 });
  connection.close();
  await unconfirmed;
  expect(newest().asked()).toEqual(['login', 'block', 'logout']);
});

it('hears missed news again when the line broke while they were told', async () => {
  connect();
  newest().signIn(5);
  newest().answer('beat');
  newest().say(event(6));
  await vi.advanceTimersByTimeAsync(0);
  newest().say(event(7));
  // Breaks the line and opens the next without answering its login, whose request tells from where
  // the client wants to resume.
  const resumeFrom = async () => {
    newest().onclose?.();
    await vi.advanceTimersByTimeAsync(1000);
    newest().onopen?.();
    return newest().heard[0]?.request;
  };
  expect(await resumeFrom()).toMatchObject({ knownUpTo: 7 });
  newest().signIn(20);
  // The first of several missed events, then nothing more.
  newest().say(event(20));
  // Still 7, although event 20 has arrived: had the client named 20, the missed events between
  // them that were not told yet would be lost.
  expect(await resumeFrom()).toMatchObject({ knownUpTo: 7 });
});

// The line is given up within 8 seconds, but the call outlives it: it waits for other lines until
// its own 20 seconds, 8 and then 12, are over.
it('gives up a silent line, and a call when nobody answers at all', async () => {
  const { connection, told } = connect();
  newest().signIn(5);
  const call = connection.call('getFriends', null, 20_000);
  const failed = expect(call).rejects.toMatchObject({ code: -2 });
  await vi.advanceTimersByTimeAsync(8000);
  expect([connection.isSignedIn(), told]).toEqual([false, ['signed in', 'lost']]);
  await vi.advanceTimersByTimeAsync(12_000);
  await failed;
  expect(Line.all.length).toBeGreaterThan(1);
});

// The first line doesn't open within 9 seconds and is replaced. The second takes 12 seconds for
// each step, longer than the 8 after which a silent line is lost above, yet is kept: the client
// has to grow more patient after a failure.
it('gives a line whose answers take long the time that they take', async () => {
  const { connection, told } = connect();
  await vi.advanceTimersByTimeAsync(9000);
  const slow = newest();
  expect(Line.all).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(12_000);
  slow.onopen?.();
  await vi.advanceTimersByTimeAsync(12_000);
  slow.signIn(5);
  await vi.advanceTimersByTimeAsync(12_000);
  slow.answer('beat');
  const asked = connection.call('getFriends', null);
  await vi.advanceTimersByTimeAsync(12_000);
  slow.answer('getFriends');
  await asked;
  expect([told, Line.all.length]).toEqual([['signed in'], 2]);
});

// The check gets no heartbeat back, so the line is lost within 2 seconds and the waiting `block`
// fails. `unblock` then fails without any wait, while the message is kept and goes out on the next
// line.
it('says at once without a network that nothing can be changed, while messages wait', async () => {
  const { connection } = connect(true);
  newest().signIn(5);
  newest().answer('beat');
  const failed = vi.fn();
  connection.checkConnection();
  const sent = connection.call('sendMessage', {} as never, 20_000);
  connection.call('block', { userIDList: ['bo'] }).catch(failed);
  await vi.advanceTimersByTimeAsync(2000);
  expect(failed).toHaveBeenCalledWith(expect.objectContaining({ code: -2 }));
  connection.call('unblock', { userIDList: ['bo'] }).catch(failed);
  await vi.advanceTimersByTimeAsync(0);
  expect(failed).toHaveBeenCalledTimes(2);
  newest().signIn(5);
  newest().answer('sendMessage');
  await expect(sent).resolves.toBeNull();
  expect(newest().asked()).toEqual(['login', 'sendMessage']);
});

// The first check is answered and the line stays. The second is not, and 2 seconds are enough to
// call the line lost.
it('notices soon that the network is gone, and keeps a line that outlives the change', async () => {
  const { connection, told } = connect();
  newest().signIn(5);
  newest().answer('beat');
  connection.checkConnection();
  newest().answer('beat');
  await vi.advanceTimersByTimeAsync(2000);
  expect(told).toEqual(['signed in']);
  connection.checkConnection();
  await vi.advanceTimersByTimeAsync(2000);
  expect(told).toEqual(['signed in', 'lost']);
});
