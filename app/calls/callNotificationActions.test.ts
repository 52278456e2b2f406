import { beforeEach, expect, it, vi } from 'vitest';
import { callOverlay, openLiveKitCallOverlay, registerCallScreen } from '@/calls/callOverlay';
import { acceptLiveKitCall, rejectLiveKitCall } from '@/foundation/api/calls';
import type { CallNotificationAction } from '@/platform/notifications/callNotifications';
import { applyCallNotificationAction } from './callNotificationActions';

vi.mock('@/foundation/api/calls');

const call = (callId: string) =>
  ({ mode: 'incoming', callId, peerImUserId: `peer of ${callId}`, mediaType: 'audio' }) as const;

beforeEach(() => {
  vi.clearAllMocks();
  // The code under test chains `.catch` on these results, so the mocks have to return promises.
  vi.mocked(rejectLiveKitCall).mockResolvedValue(undefined);
  vi.mocked(acceptLiveKitCall).mockResolvedValue({ wsUrl: '', token: '' });
  callOverlay.set({ target: null, minimized: false });
});

// Columns are the action, the call on screen and the expected effects. The notification is about
// the call `mine` throughout: declining it while `other` is shown must give `reject mine`.
it.each<[CallNotificationAction['action'], string | null, string]>([
  ['decline', 'mine', 'hangup'],
  ['decline', 'other', 'reject mine'],
  ['decline', null, 'reject mine'],
  ['accept', 'mine', 'accept on screen'],
  ['accept', 'other', 'accept mine'],
  ['accept', null, 'opens accepted'],
  ['open', 'other', ''],
  ['open', null, 'opens'],
])('%s while the screen shows the call %s: %s', async (action, shown, expected) => {
  const done: string[] = [];
  const end = registerCallScreen({
    hangup: () => done.push('hangup'),
    accept: () => done.push('accept on screen'),
  });
  if (shown) openLiveKitCallOverlay(call(shown));
  await applyCallNotificationAction({ ...call('mine'), action });
  end();
  for (const [id] of vi.mocked(rejectLiveKitCall).mock.calls) done.push(`reject ${id}`);
  for (const [id] of vi.mocked(acceptLiveKitCall).mock.calls) done.push(`accept ${id}`);
  const { target } = callOverlay.get();
  if (!shown && target) done.push(target.autoAccept ? 'opens accepted' : 'opens');
  expect(done.join()).toBe(expected);
  // Whatever was chosen, a call that was already on screen keeps its place.
  if (shown) expect(target?.callId).toBe(shown);
});
