import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { UserRow, type UserRowProps } from '@/foundation/ui/people/UserRow';

interface PersonAndActionProps extends Pick<UserRowProps, 'user' | 'aboutLines' | 'onPress'> {
  /** Beside the person, with a touch of its own. */
  children: ReactNode;
  /** The text of their friend request. */
  words?: string;
}

export function UserRowWithAction({ children, words, ...person }: PersonAndActionProps) {
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <View>
      <View style={styles.row}>
        <View style={styles.person}>
          <UserRow {...person} nameLines={2} />
        </View>
        {children}
      </View>
      {words ? <Text style={[common.subText, styles.words]}>{words}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingRight: 16 },
  person: { flex: 1 },
  // In line with the name, close to it.
  words: { marginTop: -6, paddingLeft: 70, paddingRight: 16, paddingBottom: 12 },
});
