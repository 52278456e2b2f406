import { useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { alertFailure, attempt, succeeds } from '@/foundation/ui/attempt';
import { formatStat } from '@/live/liveWords';
import { useHostFollow } from '@/live/sharing/useHostFollow';
import { isHostAway, watchingCount } from './audience';
import { ActionRail } from './chrome/ActionRail';
import { ChatInput } from './chrome/ChatInput';
import { ChatLines } from './chrome/ChatLines';
import { DeviceRow } from './chrome/DeviceRow';
import { RoomFrame } from './chrome/RoomFrame';
import { TopBar, type LiveHost } from './chrome/TopBar';
import { ReconnectingNotice } from './chrome/ReconnectingNotice';
import type { LiveRoom } from './liveRoom';

interface LiveRoomChromeProps {
  room: LiveRoom;
  host: LiveHost;
  isEnding: boolean;
  onEndOrLeave(): void;
  onShare(): void;
  onOpenModeration(): void;
}

/** Everything over the picture of a live. Where it has no control, touches reach the picture. */
export function LiveRoomChrome(props: LiveRoomChromeProps) {
  const { room, host, isEnding, onEndOrLeave, onShare, onOpenModeration } = props;
  const { session, seat, chat } = room;
  const t = useTexts();
  const role = useStore(room.role);
  const viewers = useStore(room.connection.now, (now) =>
    watchingCount(now, session.anchorImUserId),
  );
  const isReturning = useStore(
    room.connection.now,
    ({ connectionState }) => connectionState === 'returning',
  );
  const isAwaitingHost = useStore(
    room.connection.now,
    (now) => role !== 'host' && isHostAway(now, session.anchorImUserId),
  );
  const follow = useHostFollow(
    role === 'viewer' ? session.anchorImUserId : null,
    alertFailure('live.common.followFailed'),
  );
  const [isWriting, setWriting] = useState(false);
  const isHost = role === 'host';
  const send = (text: string) =>
    succeeds(() => chat.send(text), alertFailure('live.chrome.danmakuFailed'));
  return (
    <RoomFrame
      isWriting={isWriting}
      onStopWriting={Keyboard.dismiss}
      above={
        <TopBar
          host={{ ...host, name: host.name || session.title || t('live.chrome.liveFallback') }}
          subtitle={t('live.chrome.watching', { count: formatStat(viewers) })}
          follow={role === 'viewer' && session.anchorImUserId ? follow : undefined}
          recordStartedAt={session.recordEnabled ? (session.startedAt ?? null) : undefined}
          isOnAir={role !== 'viewer'}
          isEnding={isEnding}
          onEnd={isHost ? onEndOrLeave : undefined}
          onClose={onEndOrLeave}
        />
      }
      beside={
        role !== 'viewer' && (
          <DeviceRow room={room} onManage={isHost ? onOpenModeration : undefined} />
        )
      }
    >
      {isReturning && <ReconnectingNotice />}
      {isAwaitingHost && <ReconnectingNotice text={t('call.peerReturning', { peer: host.name })} />}
      <View pointerEvents="box-none" style={styles.sides}>
        <ChatLines chat={chat} />
        <ActionRail
          room={room}
          onLike={() =>
            void attempt(() => chat.sendLike(), alertFailure('live.common.actionFailed'))
          }
          onShare={onShare}
          onApply={() =>
            void attempt(() => seat.applyForLinkmic(), alertFailure('live.guest.applyFailed'))
          }
          onLeaveSeat={() =>
            void attempt(() => seat.leaveLinkmicSeat(), alertFailure('live.guest.leaveMicFailed'))
          }
        />
      </View>
      <ChatInput chat={chat} onSend={send} onWriting={setWriting} />
    </RoomFrame>
  );
}

const styles = StyleSheet.create({
  sides: {
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'flex-end',
    justifyContent: 'space-between',
  },
});
