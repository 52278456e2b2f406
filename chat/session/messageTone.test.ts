import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { IMChat } from '@/platform/im/client/chat.types';
import { StoreName, TYPES } from '@/platform/im/constants';
import { TUIStore } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';
import type { IMMessage } from '@/platform/im/models/messages';
import { messageNotificationMode, type MessageNotificationMode } from './notificationMode';
import { installForegroundMessageTone } from './messageTone';
import { createToneWave } from './toneWave';

const device = vi.hoisted(() => ({ played: 0, inForeground: true }));
vi.mock('@/platform/media/audioPlayer', () => ({
  createAudioPlayer: () => ({ play: async () => void (device.played += 1) }),
}));
vi.mock('@/platform/device/appState', async (original) => ({
  ...(await original<object>()),
  isInForeground: () => device.inForeground,
}));
vi.mock('@/platform/files/deviceFiles', () => ({
  deviceFiles: { cacheFolder: '', find: async () => ({}), addressOf: async () => 'blob:tone' },
}));

const listed = [
  { conversationID: 'C2Cmuted', messageRemindType: TYPES.MSG_REMIND_ACPT_NOT_NOTE },
  { conversationID: 'C2Cmentions', messageRemindType: 'AcceptNotNotifyExceptAt' },
];
/** "ann" writes, or "ann @me" with a mention. */
const from = (words: string) => {
  const [sender, ...mentions] = words.split(' @');
  return { from: sender, conversationID: `C2C${sender}`, atUserList: mentions } as IMMessage;
};

let tell: (data: IMMessage[]) => void;
let now = Date.now();
let uninstall = () => {};
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'], now: (now += 10_000) });
  Object.assign(device, { played: 0, inForeground: true });
  vi.spyOn(TUIStore, 'getData').mockImplementation(((store: string) =>
    store === StoreName.CONV ? (listed as ChatConversation[]) : []) as never);
  const chat = {
    on: (_event: string, listener: (event: { data: IMMessage[] }) => void) =>
      (tell = (data) => listener({ data })),
    off: () => (tell = () => {}),
  } as unknown as IMChat;
  uninstall = installForegroundMessageTone({
    chat,
    currentUserID: 'me',
    getCurrentConversationID: () => 'C2Copen',
  });
});
afterEach(() => {
  uninstall();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

it.each<[string, string[], MessageNotificationMode, boolean, number]>([
  ['somebody else writes', ['ann'], 'receive_and_notify', true, 1],
  ['I write on another device', ['me'], 'receive_and_notify', true, 0],
  ['the open chat goes on', ['open'], 'receive_and_notify', true, 0],
  ['a muted chat goes on', ['muted'], 'receive_and_notify', true, 0],
  ['a chat that is set to mentions goes on', ['mentions @bo'], 'receive_and_notify', true, 0],
  ['somebody mentions me there', ['mentions @bo @me'], 'receive_and_notify', true, 1],
  ['one of several is worth it', ['me', 'muted', 'ann', 'bo'], 'receive_and_notify', true, 1],
  ['notifications are silent', ['ann'], 'receive_not_notify', true, 0],
  ['nobody looks at the app', ['ann'], 'receive_and_notify', false, 0],
])('when %s', async (_what, senders, mode, inForeground, played) => {
  messageNotificationMode.set(mode);
  device.inForeground = inForeground;
  tell(senders.map(from));
  await settled();
  expect(device.played).toBe(played);
});

it('sounds once in a burst, and again after it', async () => {
  messageNotificationMode.set('receive_and_notify');
  for (const after of [0, 500, 500, 300]) {
    vi.setSystemTime(Date.now() + after);
    tell([from('ann')]);
    await settled();
  }
  expect(device.played).toBe(2);
});

it('the tone is a quiet WAV file that begins and ends without a click', () => {
  const bytes = createToneWave();
  const samples = new Int16Array(bytes.buffer, 44);
  expect([bytes.length, new TextDecoder().decode(bytes.slice(0, 4))]).toEqual([14_156, 'RIFF']);
  expect([samples[0], Math.abs(samples.at(-1) ?? 99) < 30]).toEqual([0, true]);
  expect(Math.max(...samples.map(Math.abs))).toBeGreaterThan(5000);
  expect(Math.max(...samples.map(Math.abs))).toBeLessThan(7300);
});
