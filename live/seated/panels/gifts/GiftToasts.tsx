import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type } from '@/foundation/theme/tokens';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { RemoteImage } from '@/foundation/ui/RemoteImage';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { liveColors } from '../../../liveColors';
import type { ReceivedGift } from '../../stores/giftState';
import { nameOf } from '../nameOf';
import { giftFiles } from './giftFiles';
import { placed } from './giftPlaces';
import { useReceivedGifts } from './useReceivedGifts';

const SHOWN_MS = 3000;
const APART = 60;

/** The last gifts of a room, above whatever this stands in. */
export function GiftToasts({ liveID }: { liveID: string }) {
  const [shown, setShown] = useState<(ReceivedGift & { place: number })[]>([]);
  useReceivedGifts(liveID, (received) => setShown((before) => placed(before, received)));
  return (
    <View aria-hidden pointerEvents="none" style={styles.toasts}>
      {shown.map((one) => (
        <Toast
          key={one.place}
          received={one}
          top={one.place * APART}
          onGone={() => setShown((now) => now.filter((other) => other !== one))}
        />
      ))}
    </View>
  );
}

interface ToastProps {
  received: ReceivedGift;
  top: number;
  onGone(): void;
}

function Toast({ received, top, onGone }: ToastProps) {
  const { gift, sender } = received;
  const { icon } = giftFiles(gift);
  const go = useEffectEvent(onGone);
  useEffect(() => {
    const timer = setTimeout(() => go(), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [received]);
  return (
    <View style={[styles.toast, { top }]}>
      <SystemImAvatar
        userId={sender.userID}
        uri={sender.avatarURL}
        name={nameOf(sender)}
        size={40}
        styles={styles.sender}
      />
      <Text {...SNUG_TEXT} style={styles.name}>
        {gift.name}
      </Text>
      {icon ? <RemoteImage source={icon} contentFit="contain" style={styles.icon} /> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  toasts: { position: 'absolute', left: 0, bottom: '100%', height: 3 * APART, width: 160 },
  toast: {
    position: 'absolute',
    left: 0,
    width: 160,
    height: 50,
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
  name: { flex: 1, color: liveColors.text, ...type.small, fontWeight: '600' },
  icon: { width: 40, height: 40 },
});
