import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeInLeft, FadeOut } from 'react-native-reanimated';
import { typography } from '@/foundation/theme/tokens';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { RemoteImage } from '@/foundation/ui/RemoteImage';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { liveColors } from '@/live/liveColors';
import type { ReceivedGift } from '@/live/seated/stores/giftState';
import { liveUserName } from '@/live/seated/panels/liveUserName';
import { giftFiles } from './giftFiles';
import { placeGiftToast, type Placed } from './placeGiftToast';
import { useReceivedGifts } from './useReceivedGifts';

const SHOWN_MS = 3000;
const HEIGHT = 50;
const APART = 60;

const MOST = 3;

/** The last gifts of a room, as many as have room above its lines. */
export function GiftToasts({ liveID }: { liveID: string }) {
  const [shown, setShown] = useState<(ReceivedGift & Placed)[]>([]);
  const [places, setPlaces] = useState(MOST);
  useReceivedGifts(liveID, (received) =>
    setShown((before) => placeGiftToast(before, received, places)),
  );
  const fit = (count: number) => {
    setPlaces(Math.min(MOST, count));
    setShown((now) => now.filter(({ place }) => place < count));
  };
  return (
    <View
      aria-hidden
      pointerEvents="none"
      onLayout={({ nativeEvent: { layout } }) => fit(Math.floor(layout.height / APART))}
      style={styles.room}
    >
      {shown.map((one) => (
        <Toast
          key={one.number}
          received={one}
          bottom={(places - 1 - one.place) * APART + APART - HEIGHT}
          onGone={() => setShown((now) => now.filter((other) => other !== one))}
        />
      ))}
    </View>
  );
}

interface ToastProps {
  received: ReceivedGift;
  bottom: number;
  onGone(): void;
}

function Toast({ received, bottom, onGone }: ToastProps) {
  const { gift, sender } = received;
  const { icon } = giftFiles(gift);
  const go = useEffectEvent(onGone);
  useEffect(() => {
    const timer = setTimeout(() => go(), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [received]);
  return (
    <Animated.View
      entering={FadeInLeft.duration(280)}
      exiting={FadeOut.duration(200)}
      style={[styles.toast, { bottom }]}
    >
      <SystemImAvatar
        userId={sender.userID}
        uri={sender.avatarURL}
        name={liveUserName(sender)}
        size={40}
        styles={styles.sender}
      />
      <Text {...SNUG_TEXT} style={styles.name}>
        {gift.name}
      </Text>
      {icon ? <RemoteImage source={icon} contentFit="contain" style={styles.icon} /> : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  room: { flex: 1 },
  toast: {
    position: 'absolute',
    left: 0,
    width: 160,
    height: HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 4,
    borderRadius: 25,
    borderWidth: 1,
    borderColor: liveColors.line,
    backgroundColor: liveColors.deepShade,
  },
  sender: { borderWidth: 2, borderColor: liveColors.giver },
  name: { flex: 1, color: liveColors.text, ...typography.small, fontWeight: '600' },
  icon: { width: 40, height: 40 },
});
