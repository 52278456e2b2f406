import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { liveColors } from '@/live/liveColors';
import type { LiveInfo, SeatInfo, SeatUser } from '@/platform/liveRooms/records';
import { useCoHostState } from '@/live/seated/stores/coHostState';
import { useLiveSeatState } from '@/live/seated/stores/seatState';
import { SeatCell } from './SeatCell';
import { seatPlace, type Size } from './seatPlace';
import { seatTapOpens } from './seatTap';
import { createDoubleTapDetector } from './doubleTap';

interface LiveStreamViewProps {
  live: LiveInfo;
  /** The signed-in user. */
  currentLoginUserId: string | undefined;
  onTools(userID: string): void;
  onStreamViewClick(user: SeatUser): void;
  onStreamViewDoubleClick?(): void;
}

/** The seats of the room. A tap on one opens its tools or the person's card. */
export function LiveStreamView({
  live,
  currentLoginUserId,
  onTools,
  onStreamViewClick,
  onStreamViewDoubleClick,
}: LiveStreamViewProps) {
  const { seatList, canvas } = useLiveSeatState(live.liveID);
  const { connected: coHosts } = useCoHostState(live.liveID);
  const [page, setPage] = useState<Size>({ width: 0, height: 0 });
  const [taps] = useState(createDoubleTapDetector);
  const { top } = useAppSafeAreaInsets();
  useEffect(() => taps.forget, [taps]);

  const hostID = live.liveOwner.userID;
  const taken = seatList.flatMap((seat) => (seat.userInfo ? [{ seat, user: seat.userInfo }] : []));
  const isAlone = taken.length === 1;
  const openSeat = (user: SeatUser) => {
    const opened = seatTapOpens({
      isHost: currentLoginUserId === hostID,
      isOwnSeat: user.userID === currentLoginUserId,
      isHostsSeat: user.userID === hostID,
      isMeetingHost: coHosts.length > 0,
    });
    if (opened === 'tools') onTools(user.userID);
    if (opened === 'card') onStreamViewClick(user);
  };
  const placeOf = (seat: SeatInfo) => seatPlace(seat, { isAlone, canvas, page, barHeight: top });
  return (
    <View
      onLayout={({ nativeEvent: { layout } }) =>
        setPage({ width: layout.width, height: layout.height })
      }
      style={[StyleSheet.absoluteFill, styles.stage]}
    >
      {taken.map(({ seat, user }) => (
        <SeatCell
          key={user.userID}
          user={user}
          place={placeOf(seat)}
          isAlone={isAlone}
          isOwnAlone={isAlone && user.userID === currentLoginUserId}
          onTap={() => taps.tap(() => openSeat(user), onStreamViewDoubleClick)}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  stage: { backgroundColor: liveColors.ground, overflow: 'hidden' },
});
