import { useStore } from '@/foundation/flow/store';
import { liveRoomPictures } from '@/platform/liveRooms/liveRooms';
import { VideoTrackView } from '@/platform/rooms/VideoTrackView';

/**
 * A person's camera or screen in the present room; the user's own also before there is a room. Fills its parent, and
 * renders nothing while the camera is off.
 */
export function SeatedPicture({ userID, isScreen }: { userID: string; isScreen?: boolean }) {
  const shown = useStore(liveRoomPictures, (pictures) => pictures.get(userID));
  if (!shown) return null;
  return (
    <VideoTrackView picture={shown.picture} isMirrored={shown.isMirrored} isWhole={isScreen} />
  );
}
