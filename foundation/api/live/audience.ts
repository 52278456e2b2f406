import * as z from 'zod/mini';
import { flag, id, listOf, maybeText, text } from '@/foundation/schemas/schemas';
import { api } from '@/foundation/api/client';
import { LIVE_FAILED, sessionPath } from './liveCalls';

const standing = z.object({ muted: flag, kicked: flag });
export type LiveMuteStatus = z.infer<typeof standing>;
export const getLiveMuteStatus = (sessionId: string) =>
  api.get(sessionPath(sessionId, 'mute-status'), { read: standing, failed: LIVE_FAILED });

const viewer = z.object({
  imUserId: id,
  name: text,
  joinedAt: maybeText,
  onMic: flag,
  isAnchor: flag,
  isPublisher: flag,
});
export type LiveViewer = z.infer<typeof viewer>;
export const listLiveViewers = (sessionId: string) =>
  api.get(sessionPath(sessionId, 'viewers'), {
    read: z.object({ items: listOf(viewer) }),
    failed: 'live.hostPanel.refreshFailed',
  });

export const muteLiveViewer = (
  sessionId: string,
  targetImUserId: string,
  durationSec = 600,
  reason?: string,
) =>
  api.post(
    sessionPath(sessionId, 'mute'),
    { targetImUserId, durationSec, reason },
    { failed: 'live.hostPanel.muteFailed' },
  );
export const kickLiveViewer = (sessionId: string, targetImUserId: string, reason?: string) =>
  api.post(
    sessionPath(sessionId, 'kick'),
    { targetImUserId, reason },
    { failed: 'live.hostPanel.kickFailed' },
  );
