import { useTexts } from '@/foundation/i18n/texts';
import { liveColors } from '@/live/liveColors';
import { RoundAction } from '@/live/room/chrome/RoundAction';
import type { RoomLikes } from './useRoomLikes';

const inThousands = (count: number) =>
  count < 1000 ? String(count) : `${(count / 1000).toFixed(1)}k`;

/** The like button of the room, with the number of likes. */
export function LikeButton({ likes: { count, triggerLike } }: { likes: RoomLikes }) {
  const t = useTexts();
  return (
    <RoundAction
      icon="heart"
      color={liveColors.heart}
      label={t('live.chrome.like')}
      caption={count > 0 ? inThousands(count) : ''}
      onPress={triggerLike}
    />
  );
}
