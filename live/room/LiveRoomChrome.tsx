import { LinearGradient } from 'expo-linear-gradient';
import { useState } from 'react';
import { Keyboard, Pressable, StyleSheet, View } from 'react-native';
import { errorText } from '@/foundation/errors/errorText';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { fixed } from '@/foundation/theme/tokens';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { KeyboardRoom } from '@/platform/device/KeyboardRoom';
import { useHostFollow } from '../sharing/useHostFollow';
import { watchingCount } from './audience';
import { ActionRail } from './chrome/ActionRail';
import { ChatInput } from './chrome/ChatInput';
import { ChatLines } from './chrome/ChatLines';
import { DeviceRow } from './chrome/DeviceRow';
import { TopBar, type LiveHost } from './chrome/TopBar';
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
  const { top, bottom } = useAppSafeAreaInsets();
  const role = useStore(room.role);
  const viewers = useStore(room.line.now, (now) => watchingCount(now, session.anchorImUserId));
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
    <View pointerEvents="box-none" style={StyleSheet.absoluteFill}>
      <LinearGradient colors={SHADE_ABOVE} style={[styles.shade, styles.above]} />
      <LinearGradient colors={SHADE_BELOW} style={[styles.shade, styles.below]} />
      {isWriting && (
        // A tap beside the field ends the writing and nothing else.
        <Pressable
          aria-hidden
          id="live-composer-dismiss"
          onPress={Keyboard.dismiss}
          style={StyleSheet.absoluteFill}
        />
      )}
      <KeyboardRoom spare={bottom}>
        <View
          pointerEvents="box-none"
          style={[styles.lower, { paddingBottom: Math.max(bottom, 14) + 12 }]}
        >
          <View pointerEvents="box-none" style={styles.sides}>
            <ChatLines chat={chat} />
            <ActionRail
              room={room}
              onShare={onShare}
              onApply={() => void seat.apply().catch(tell('live.guest.applyFailed'))}
              onLeaveSeat={() => void seat.leave().catch(tell('live.guest.leaveMicFailed'))}
            />
          </View>
          <ChatInput chat={chat} onSend={send} onWriting={setWriting} />
        </View>
      </KeyboardRoom>
      <View pointerEvents="box-none" style={[styles.upper, { top: top + 6 }]}>
        <TopBar
          host={{ ...host, name: host.name || session.title || t('live.chrome.liveFallback') }}
          viewers={viewers}
          follow={role === 'viewer' && session.anchorImUserId ? follow : undefined}
          recordStartedAt={session.recordEnabled ? (session.startedAt ?? null) : undefined}
          isOnAir={role !== 'viewer'}
          isEnding={isEnding}
          onEnd={isHost ? onLeave : undefined}
          onClose={onLeave}
        />
      </View>
      {role !== 'viewer' && (
        <View pointerEvents="box-none" style={[styles.devices, { top: top + 58 }]}>
          <DeviceRow room={room} onManage={isHost ? onManage : undefined} />
        </View>
      )}
    </View>
  );
}

const SHADE_ABOVE = [fixed.veil, 'transparent'] as const;
const SHADE_BELOW = ['transparent', fixed.deepVeil] as const;

const styles = StyleSheet.create({
  // Words stay readable, whatever the picture.
  shade: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' },
  above: { top: 0, height: 160 },
  below: { bottom: 0, height: 320 },
  upper: { position: 'absolute', left: 12, right: 12 },
  devices: { position: 'absolute', right: 6 },
  lower: { flex: 1, justifyContent: 'flex-end', paddingHorizontal: 12, gap: 16 },
  sides: { flexDirection: 'row', alignItems: 'flex-end', justifyContent: 'space-between' },
});
