import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { liveColors } from '@/live/liveColors';
import { liveUserName } from '@/live/seated/panels/liveUserName';
import type { LiveUser } from '@/platform/liveRooms/records';

const SHOWN = 3;

/** The viewers who ask for a seat; nothing while there are none. */
export function CoGuestApplicants({
  people,
  onPress,
}: {
  people: readonly LiveUser[];
  onPress(): void;
}) {
  const t = useTexts();
  if (people.length === 0) return null;
  return (
    <Tappable onPress={onPress} style={styles.box}>
      <View style={styles.faces}>
        {people.slice(0, SHOWN).map((person) => (
          <SystemImAvatar
            key={person.userID}
            userId={person.userID}
            uri={person.avatarURL}
            name={liveUserName(person)}
            size={30}
            styles={styles.face}
          />
        ))}
      </View>
      <Text {...SNUG_TEXT} style={styles.text}>
        {t('seated.anchor.applyCoGuest', { count: people.length })}
      </Text>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  box: {
    minWidth: 96,
    alignItems: 'center',
    gap: 8,
    padding: 12,
    borderRadius: 16,
    backgroundColor: liveColors.deepShade,
  },
  faces: { flexDirection: 'row', paddingLeft: 10 },
  face: { marginLeft: -10, borderWidth: 1, borderColor: liveColors.text },
  text: { color: liveColors.text, ...typography.caption, fontWeight: '600' },
});
