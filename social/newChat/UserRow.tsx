import { StyleSheet, Text, View } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from '@/foundation/ui/Avatar';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { labelOf, type ChatUserProfile } from './useUserSearch';

interface UserRowProps {
  user: ChatUserProfile;
  /** With it the row has a check mark. */
  isChecked?: boolean;
  onPress(): void;
}

export function UserRow({ user, isChecked, onPress }: UserRowProps) {
  const { v9, colors } = useAppTheme().theme;
  const name = labelOf(user);
  const isChoice = isChecked !== undefined;
  return (
    <Tappable
      role={isChoice ? 'checkbox' : 'button'}
      aria-checked={isChecked}
      feedback="highlight"
      onPress={onPress}
      style={styles.row}
    >
      <SystemImAvatar userId={user.userID} uri={user.avatar} name={name} size={42} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[styles.name, { color: v9.textTitle }]}>
          {name}
        </Text>
        {user.selfSignature ? (
          <Text numberOfLines={1} style={[styles.about, { color: v9.textSub }]}>
            {user.selfSignature}
          </Text>
        ) : null}
      </View>
      {isChoice && (
        <View
          style={[
            styles.box,
            { borderColor: isChecked ? v9.brand : v9.divider },
            isChecked && { backgroundColor: v9.brand },
          ]}
        >
          {isChecked && <Icon name="checkmark" size={15} color={colors.textOnSolidPrimary} />}
        </View>
      )}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  row: { height: 62, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 14 },
  texts: { flex: 1, gap: 2 },
  name: { fontSize: 16, lineHeight: 21, fontWeight: '500' },
  about: { fontSize: 13, lineHeight: 17 },
  box: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
