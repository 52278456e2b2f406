import { beforeEach, expect, it, vi } from 'vitest';
import {
  callOverlay,
  closeLiveKitCallOverlay,
  openLiveKitCallOverlay,
  registerRunningCall,
} from '@/calls/callOverlay';
import { getLiveKitCall, rejectLiveKitCall } from '@/foundation/api/calls';
import type { CallNotificationAction } from '@/platform/notifications/callNotifications';
import { applyCallNotificationAction } from './notificationActions';

vi.mock('@/foundation/api/calls');

const call = (callId: string) =>
  ({ mode: 'incoming', callId, peerImUserId: `peer of ${callId}`, mediaType: 'audio' }) as const;

beforeEach(() => {
  vi.clearAllMocks();
  vi.mocked(rejectLiveKitCall).mockResolvedValue(undefined);
  closeLiveKitCallOverlay();
});

it.each<[CallNotificationAction['action'], string | null, string, string, string]>([
  ['decline', 'mine', 'ringing', 'hangs up', 'mine'],
  ['decline', 'other', 'ringing', 'rejects mine', 'other'],
  ['decline', null, 'ringing', 'rejects mine', ''],
  ['accept', 'mine', 'ringing', 'accepts', 'mine'],
  ['accept', 'other', 'ringing', 'hangs up', 'mine'],
  // The notification of a call that is long over.
  ['accept', 'other', 'timeout', '', 'other'],
  ['accept', null, 'ringing', '', 'mine'],
  ['open', 'other', 'ringing', '', 'other'],
  ['open', null, 'ringing', '', 'mine'],
])('%s while %s is shown (%s)', async (action, shown, status, expected, left) => {
  vi.mocked(getLiveKitCall).mockResolvedValue({ status });
  const done: string[] = [];
  if (shown) {
    openLiveKitCallOverlay(call(shown));
    registerRunningCall({
      callId: () => shown,
      async hangup() {
        done.push('hangs up');
        if (action === 'accept') closeLiveKitCallOverlay();
      },
      accept: () => done.push('accepts'),
    });
  }
  await applyCallNotificationAction({ ...call('mine'), action });
  for (const [id] of vi.mocked(rejectLiveKitCall).mock.calls) done.push(`rejects ${id}`);
  expect(done.join()).toBe(expected);
  expect(callOverlay.get().target?.callId ?? '').toBe(left);
});
