import { useEffect, useState } from 'react';
import type { LiveInfo } from '@/platform/liveRooms/records';
import { useLiveListState } from '@/live/seated/stores/liveListState';
import { useLoginState } from '@/live/seated/stores/loginState';
import { AnchorPage } from './host/AnchorPage';
import { LiveListPage } from './list/LiveListPage';
import { useMuteDuringCalls } from './useMuteDuringCalls';
import { useLiveRoomsLogin } from './useLiveRoomsLogin';
import { LiveAudiencePage } from './watch/LiveAudiencePage';

interface LiveStackContentProps {
  /** Tells the tab when a page needs the whole screen. */
  onWhole(isWhole: boolean, isInRoom: boolean): void;
}

/** The list of running rooms, and the room that the user opens or begins. */
export function LiveStackContent({ onWhole }: LiveStackContentProps) {
  useLiveRoomsLogin();
  const { currentLive } = useLiveListState();
  const { loginUserInfo: me } = useLoginState();
  const [isCreating, setCreating] = useState(false);
  /** The room on screen. Its page stays after the room has ended, and shows the reason. */
  const [shown, setShown] = useState<LiveInfo | null>(null);
  if (currentLive && currentLive !== shown) setShown(currentLive);
  const leave = () => {
    setShown(null);
    setCreating(false);
  };

  const isWhole = shown !== null || (isCreating && me !== null);
  const isInRoom = currentLive !== null;
  useEffect(() => onWhole(isWhole, isInRoom), [isWhole, isInRoom, onWhole]);
  useMuteDuringCalls();

  if (shown && shown.liveOwner.userID !== me?.userID) {
    return (
      <LiveAudiencePage key={shown.liveID} live={shown} isGone={!currentLive} onBack={leave} />
    );
  }
  if (me && isWhole) {
    return <AnchorPage me={me} live={shown} isGone={!currentLive} onBack={leave} />;
  }
  return <LiveListPage onCreateLive={() => setCreating(true)} onLeave={leave} />;
}
