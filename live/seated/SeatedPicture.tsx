import { useStore } from '@/foundation/flow/store';
import { liveRoomPictures } from '@/platform/liveRooms/liveRooms';
import { VideoTrackView } from '@/platform/rooms/VideoTrackView';

/**
 * Somebody's camera in the present room, or their screen; one's own also before there is a room. Fills its parent, and
 * is nothing while the camera is off.
 */
export function SeatedPicture({ userID, isScreen }: { userID: string; isScreen?: boolean }) {
  const shown = useStore(liveRoomPictures, (pictures) => pictures.get(userID));
  if (!shown) return null;
  return (
    <VideoTrackView picture={shown.picture} isMirrored={shown.isMirrored} isWhole={isScreen} />
  );
}
