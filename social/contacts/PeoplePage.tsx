import { LegendList } from '@legendapp/list/react-native';
import { useNavigation } from '@react-navigation/native';
import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { dismissConversationSwipeActions } from '@/chat/list/swipeRows';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { useAppSafeAreaInsets } from '@/foundation/ui/safeArea';
import { ScreenHeader } from '@/foundation/ui/ScreenHeader';

interface PeoplePageProps<T> {
  title: string;
  /** Between the title and the list, such as a search field. */
  above?: ReactNode;
  rows: readonly T[];
  keyOf(row: T): string;
  renderRow(row: T): ReactElement;
  empty: ReactElement;
}

const ROW = 62;

/** A page with people or groups on one card. */
export function PeoplePage<T>(props: PeoplePageProps<T>) {
  const { title, above, rows, keyOf, renderRow, empty } = props;
  const navigation = useNavigation();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { bottom } = useAppSafeAreaInsets();
  return (
    <View style={common.page}>
      <ScreenHeader
        title={title}
        onBack={() => navigation.goBack()}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
      />
      {above && <View style={styles.above}>{above}</View>}
      <LegendList
        data={rows}
        keyExtractor={keyOf}
        estimatedItemSize={ROW}
        renderItem={({ item, index }) => (
          <View
            style={[
              { backgroundColor: theme.v9.bgCard },
              styles.row,
              index === 0 && styles.first,
              index === rows.length - 1 && styles.last,
            ]}
          >
            {renderRow(item)}
          </View>
        )}
        ListEmptyComponent={empty}
        keyboardShouldPersistTaps="handled"
        onScroll={dismissConversationSwipeActions}
        showsVerticalScrollIndicator={false}
        style={styles.list}
        contentContainerStyle={{ paddingBottom: bottom + 24 }}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  above: { paddingHorizontal: 16, paddingBottom: 12 },
  list: { flex: 1 },
  row: { marginHorizontal: 16, overflow: 'hidden' },
  first: { borderTopLeftRadius: 16, borderTopRightRadius: 16 },
  last: { borderBottomLeftRadius: 16, borderBottomRightRadius: 16 },
});
