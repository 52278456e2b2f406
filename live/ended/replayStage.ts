import type { LiveReplayRecord } from '@/foundation/api/live/replays';
import { toReplayStatus } from '@/live/replays/replay';

/** The stage of a live's replay; "none" when it was not recorded. */
export type ReplayStatusStage =
  'none' | 'processing' | 'reviewing' | 'ready' | 'failed' | 'rejected';

type Standing = Pick<LiveReplayRecord, 'status' | 'auditStatus' | 'playUrl'>;

export function replayStage(isRecorded: boolean, replay: Standing | undefined): ReplayStatusStage {
  if (!isRecorded) return 'none';
  if (!replay) return 'processing';
  const status = toReplayStatus(replay.status, replay.auditStatus);
  if (status === 'removed') return 'rejected';
  if (status === 'failed' || status === 'expired') return 'failed';
  if (status === 'ready' || replay.playUrl) return 'ready';
  return replay.status.toLowerCase() === 'pending_audit' ? 'reviewing' : 'processing';
}

/** The stage won't change any more. */
export const isFinalStage = (stage: ReplayStatusStage): boolean =>
  stage !== 'processing' && stage !== 'reviewing';
