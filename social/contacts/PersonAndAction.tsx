import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { UserRow, type UserRowProps } from '@/foundation/ui/people/UserRow';

interface PersonAndActionProps extends Pick<UserRowProps, 'user' | 'aboutLines' | 'onPress'> {
  /** Beside the person, with a touch of its own. */
  children: ReactNode;
}

export function PersonAndAction({ children, ...person }: PersonAndActionProps) {
  return (
    <View style={styles.row}>
      <View style={styles.person}>
        <UserRow {...person} />
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingRight: 16 },
  person: { flex: 1 },
});
