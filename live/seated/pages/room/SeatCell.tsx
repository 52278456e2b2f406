import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { liveColors } from '@/live/liveColors';
import { liveUserName } from '@/live/seated/panels/liveUserName';
import { DeviceStatusCode, type SeatUser } from '@/platform/liveRooms/records';
import { SeatedPicture } from '@/live/seated/SeatedPicture';
import type { Place } from './seatPlace';

interface SeatCellProps {
  user: SeatUser;
  place: Place;
  isAlone: boolean;
  /** The user's own seat as the only one, which needs no name. */
  isOwnAlone: boolean;
  onTap(): void;
}

/** A person on a seat: their video, or their picture and name while the camera is off. */
export function SeatCell({ user, place, isAlone, isOwnAlone, onTap }: SeatCellProps) {
  const t = useTexts();
  const name = liveUserName(user);
  const isCameraOn = user.cameraStatus === DeviceStatusCode.ON;
  return (
    <Pressable
      role="button"
      aria-label={name}
      onPress={onTap}
      style={[styles.cell, !isAlone && styles.beside, place]}
    >
      <SystemImAvatar
        userId={user.userID}
        uri={user.avatarURL}
        name={name}
        size={isAlone ? 96 : 64}
      />
      {isOwnAlone && !isCameraOn && (
        <Text style={styles.off}>{t('seated.anchor.videoClosed')}</Text>
      )}
      {/* The person's picture shows until their video has begun. */}
      {isCameraOn && (
        <SeatedPicture userID={user.userID} isScreen={user.screenStatus === DeviceStatusCode.ON} />
      )}
      {!isAlone && (
        <View style={styles.badge}>
          {user.microphoneStatus === DeviceStatusCode.OFF && (
            <Icon name="mic-off" size={12} color={liveColors.text} />
          )}
          <Text {...SNUG_TEXT} style={styles.name}>
            {name}
          </Text>
        </View>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  cell: {
    position: 'absolute',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    overflow: 'hidden',
    backgroundColor: liveColors.rest,
  },
  beside: { borderWidth: StyleSheet.hairlineWidth, borderColor: liveColors.ground },
  off: { color: liveColors.quiet, ...typography.base },
  badge: {
    position: 'absolute',
    left: 4,
    // At the top, since chat lines cover the lower part of the room.
    top: 4,
    maxWidth: '85%',
    height: 20,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 10,
    backgroundColor: liveColors.shade,
  },
  name: { flexShrink: 1, color: liveColors.text, ...typography.caption },
});
