import { LegendList } from '@legendapp/list/react-native';
import { useNavigation } from '@react-navigation/native';
import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { dismissConversationSwipeActions } from '@/chat/list/swipeRows';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';

interface PeoplePageProps<T> {
  title: string;
  /** Between the title and the list, such as a search field. */
  above?: ReactNode;
  rows: readonly T[];
  keyOf(row: T): string;
  renderRow(row: T): ReactElement;
  empty: ReactElement;
  /** More rows may follow. */
  onEndReached?(): void;
  /** Stays under the list, such as what to do with the chosen people. */
  below?: ReactNode;
}

const ROW = 62;

/** A page with people or groups on one card. */
export function PeoplePage<T>(props: PeoplePageProps<T>) {
  const { title, above, rows, keyOf, renderRow, empty, onEndReached, below } = props;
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
        // A row also shows what the page knows, such as whether it is chosen, and whether it is the last.
        extraData={[renderRow, rows]}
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
            {index > 0 && <View style={[common.dividerSoft, styles.line]} />}
            {renderRow(item)}
          </View>
        )}
        ListEmptyComponent={empty}
        onEndReached={onEndReached}
        keyboardShouldPersistTaps="handled"
        onScroll={dismissConversationSwipeActions}
        showsVerticalScrollIndicator={false}
        style={styles.list}
        contentContainerStyle={{ paddingBottom: below ? 12 : bottom + 24 }}
      />
      {below && <View style={[styles.below, { paddingBottom: bottom + 12 }]}>{below}</View>}
    </View>
  );
}

const styles = StyleSheet.create({
  above: { paddingHorizontal: 16, paddingBottom: 12 },
  list: { flex: 1 },
  below: { paddingHorizontal: 16, paddingTop: 8 },
  row: { marginHorizontal: 16, overflow: 'hidden' },
  // Under the names, not under the pictures.
  line: { position: 'absolute', top: 0, left: 70, right: 0 },
  first: { borderTopLeftRadius: 16, borderTopRightRadius: 16 },
  last: { borderBottomLeftRadius: 16, borderBottomRightRadius: 16 },
});
