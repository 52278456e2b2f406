import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { callNameOf } from '@/foundation/ui/people/namesShown';
import type { Person } from '@/foundation/ui/people/UserRow';

interface PickedPeopleProps {
  people: readonly Person[];
  onRemove(person: Person): void;
}

/** The chosen people, also those whom the list below has filtered out; a tap removes one. */
export function UserSelectedView({ people, onRemove }: PickedPeopleProps) {
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  if (people.length === 0) return null;
  return (
    <ScrollView
      horizontal
      keyboardShouldPersistTaps="handled"
      showsHorizontalScrollIndicator={false}
      style={styles.strip}
      contentContainerStyle={styles.people}
    >
      {people.map((person) => (
        <Tappable
          key={person.userID}
          role="checkbox"
          aria-checked
          aria-label={person.name}
          onPress={() => onRemove(person)}
          style={styles.person}
        >
          <SystemImAvatar userId={person.userID} uri={person.avatar} name={person.name} size={46} />
          <View style={[styles.cross, { backgroundColor: v9.textSub, borderColor: v9.bgCard }]}>
            <Icon name="close" size={12} color={v9.bgCard} />
          </View>
          <Text numberOfLines={1} style={[common.subText, styles.name]}>
            {callNameOf(person.name)}
          </Text>
        </Tappable>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0, flexShrink: 0, marginHorizontal: -16 },
  people: { gap: 12, paddingHorizontal: 16 },
  person: { width: 56, alignItems: 'center', gap: 4 },
  cross: {
    position: 'absolute',
    top: 30,
    right: 2,
    width: 20,
    height: 20,
    borderRadius: 10,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  name: { maxWidth: '100%', ...typography.caption },
});
