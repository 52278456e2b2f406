import type { ReactElement, ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { dismissConversationSwipeActions } from '@/chat/list/swipeRows';
import { CardList } from '@/foundation/ui/lists/CardList';
import { ListPage } from '@/foundation/ui/lists/ListPage';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';

interface PeoplePageProps<T> {
  title: string;
  /** Between the title and the list, such as a search field. */
  above?: ReactNode;
  rows: readonly T[];
  keyOf(row: NoInfer<T>): string;
  renderRow(row: NoInfer<T>): ReactElement;
  empty: ReactElement;
  footer?: ReactElement | null;
  /** More rows may follow. */
  onEndReached?(): void;
  /** Stays under the list, such as a button for the chosen people. */
  below?: ReactNode;
}

/** A page with people or groups on one card. */
export function PeopleListPage<T>({ title, above, below, ...list }: PeoplePageProps<T>) {
  const { bottom } = useAppSafeAreaInsets();
  return (
    <ListPage title={title}>
      {above && <View style={styles.above}>{above}</View>}
      <CardList {...list} onScroll={dismissConversationSwipeActions} />
      {below && <View style={[styles.below, { paddingBottom: bottom + 12 }]}>{below}</View>}
    </ListPage>
  );
}

const styles = StyleSheet.create({
  above: { paddingHorizontal: 16, paddingBottom: 12 },
  below: { paddingHorizontal: 16, paddingTop: 8 },
});
