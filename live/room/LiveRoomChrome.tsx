import { useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { errorText } from '@/foundation/errors/errorText';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { formatStat } from '../liveWords';
import { useHostFollow } from '../sharing/useHostFollow';
import { watchingCount } from './audience';
import { ActionRail } from './chrome/ActionRail';
import { ChatInput } from './chrome/ChatInput';
import { ChatLines } from './chrome/ChatLines';
import { DeviceRow } from './chrome/DeviceRow';
import { RoomFrame } from './chrome/RoomFrame';
import { TopBar, type LiveHost } from './chrome/TopBar';
import { WeakLine } from './chrome/WeakLine';
import type { LiveRoom } from './liveRoom';

interface LiveRoomChromeProps {
  room: LiveRoom;
  host: LiveHost;
  isEnding: boolean;
  onLeave(): void;
  onShare(): void;
  onManage(): void;
}

const tell = (failed: PlainTextKey) => (error: unknown) =>
  showThemedAlert({ message: errorText(error, failed) });

/** Everything over the picture of a live. Where it has no control, touches reach the picture. */
export function LiveRoomChrome(props: LiveRoomChromeProps) {
  const { room, host, isEnding, onLeave, onShare, onManage } = props;
  const { session, seat, chat } = room;
  const t = useTexts();
  const role = useStore(room.role);
  const viewers = useStore(room.line.now, (now) => watchingCount(now, session.anchorImUserId));
  const isReturning = useStore(room.line.now, ({ line }) => line === 'returning');
  const isHostAway = useStore(
    room.line.now,
    ({ others }) => others.find(({ id }) => id === session.anchorImUserId)?.isAway === true,
  );
  const follow = useHostFollow(
    role === 'viewer' ? session.anchorImUserId : null,
    tell('live.common.followFailed'),
  );
  const [isWriting, setWriting] = useState(false);
  const isHost = role === 'host';
  const send = (text: string) =>
    chat.send(text).then(
      () => true,
      (error: unknown) => {
        tell('live.chrome.danmakuFailed')(error);
        return false;
      },
    );
  return (
    <RoomFrame
      isWriting={isWriting}
      onStopWriting={Keyboard.dismiss}
      above={
        <TopBar
          host={{ ...host, name: host.name || session.title || t('live.chrome.liveFallback') }}
          line={t('live.chrome.watching', { count: formatStat(viewers) })}
          follow={role === 'viewer' && session.anchorImUserId ? follow : undefined}
          recordStartedAt={session.recordEnabled ? (session.startedAt ?? null) : undefined}
          isOnAir={role !== 'viewer'}
          isEnding={isEnding}
          onEnd={isHost ? onLeave : undefined}
          onClose={onLeave}
        />
      }
      beside={
        role !== 'viewer' && <DeviceRow room={room} onManage={isHost ? onManage : undefined} />
      }
    >
      {isReturning && <WeakLine />}
      {isHostAway && !isReturning && (
        <WeakLine text={t('call.peerReturning', { peer: host.name })} />
      )}
      <View pointerEvents="box-none" style={styles.sides}>
        <ChatLines chat={chat} />
        <ActionRail
          room={room}
          onLike={() => void chat.sendLike().catch(tell('live.common.actionFailed'))}
          onShare={onShare}
          onApply={() => void seat.apply().catch(tell('live.guest.applyFailed'))}
          onLeaveSeat={() => void seat.leave().catch(tell('live.guest.leaveMicFailed'))}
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
