import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { liveColors } from '@/live/liveColors';
import { formatStat } from '@/live/liveWords';
import type { LiveRoom } from '@/live/room/liveRoom';
import { ActionColumn } from './ActionColumn';
import { RoundAction } from './RoundAction';

interface ActionRailProps {
  room: LiveRoom;
  onLike(): void;
  onShare(): void;
  onApply(): void;
  onLeaveSeat(): void;
}

/** The buttons at the edge of a live: like, share, and the way to a seat and back. */
export function ActionRail({ room, onLike, onShare, onApply, onLeaveSeat }: ActionRailProps) {
  const t = useTexts();
  const role = useStore(room.role);
  const likes = useStore(room.likeCount, (count) => (count > 0 ? formatStat(count) : ''));
  const { at } = useStore(room.seat.state);
  const isPending = at === 'asking' || at === 'waiting';
  return (
    <ActionColumn>
      <RoundAction
        icon="heart"
        color={liveColors.heart}
        label={t('live.chrome.like')}
        caption={likes}
        onPress={onLike}
      />
      <RoundAction icon="arrow-redo" label={t('live.chrome.share')} onPress={onShare} />
      {role === 'viewer' && room.session.linkmicEnabled && (
        <RoundAction
          icon="mic"
          label={t(isPending ? 'live.chrome.pending' : 'live.chrome.linkmic')}
          disabled={isPending}
          onPress={onApply}
        />
      )}
      {role === 'guest' && (
        <RoundAction
          icon="mic-off"
          label={t(at === 'leaving' ? 'live.chrome.leavingMic' : 'live.chrome.leaveMic')}
          disabled={at === 'leaving'}
          onPress={onLeaveSeat}
        />
      )}
    </ActionColumn>
  );
}
