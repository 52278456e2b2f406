import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { UserRow, type Person } from '@/foundation/ui/people/UserRow';

interface PersonAndActionProps {
  user: Person;
  onPress(): void;
  /** Beside the person, with a touch of its own. */
  children: ReactNode;
}

export function PersonAndAction({ user, onPress, children }: PersonAndActionProps) {
  return (
    <View style={styles.row}>
      <View style={styles.person}>
        <UserRow user={user} onPress={onPress} />
      </View>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingRight: 16 },
  person: { flex: 1 },
});
