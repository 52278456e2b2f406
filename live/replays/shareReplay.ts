import { buildReplayCardPayload } from '@/live/cards/shareCards';
import { sendReplayChatMessage } from '@/live/cards/sendShareCard';
import { createLiveReplayShare, liveReplaySharePageUrl } from '@/foundation/api/live/replays';
import { createIdempotentCall } from '@/foundation/api/idempotentCall';
import { publishPost } from '@/foundation/api/social/publishing';
import type { ShownReplay } from './shownReplay';

/** The owner's own link where the service gives one. */
export async function getReplayShareUrl({ replayId, isOwner }: ShownReplay): Promise<string> {
  if (!isOwner) return liveReplaySharePageUrl(replayId);
  const shareUrl = (await createLiveReplayShare(replayId)).shareUrl.trim();
  return /^https?:\/\//i.test(shareUrl) ? shareUrl : liveReplaySharePageUrl(replayId);
}

/** The key of a post: shared again after a lost answer, it is posted once, even with a new link. */
const withIdempotencyKey = createIdempotentCall();

export async function shareReplayToSquare(replay: ShownReplay): Promise<true> {
  const words = `${replay.title}\n${await getReplayShareUrl(replay)}`;
  await withIdempotencyKey(replay.replayId, (key) =>
    publishPost(words, { visibility: 'public', idempotencyKey: key }),
  );
  return true;
}

export function shareReplayToFriend(replay: ShownReplay, toUserId: string): Promise<void> {
  const { replayId, title, coverUrl, hostName, liveDate, durationSec } = replay;
  const payload = buildReplayCardPayload({
    replayId,
    title,
    hostName,
    liveDate,
    ...(coverUrl && { coverUrl }),
    ...(durationSec !== null && { durationSec }),
  });
  return sendReplayChatMessage({ toUserId, payload });
}
