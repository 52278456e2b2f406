/*
 * Shows the points ledger, the rewards ledger and the exchange orders as one list under tabs.
 * Three queries run side by side and are joined into a single query-like object, which `Loaded`
 * turns into a list once all three have data. Switching tabs asks for no other data:
 * `buildLedgerRows` picks and sorts the rows from what is there. The list is keyed by tab, so each
 * switch starts a fresh list.
 */
import { useQueries } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import {
  exchangeOrdersQuery,
  pointsLedgerQuery,
  rewardsLedgerQuery,
} from '@/foundation/api/taskCenter/points';
import { pullTaskCenter, refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { useStore } from '@/foundation/flow/store';
import { language, type AppLocale } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { timeZone } from '@/foundation/time/present';
import { CardList } from '@/foundation/ui/lists/CardList';
import { ListPage } from '@/foundation/ui/lists/ListPage';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { PillTabs } from '@/foundation/ui/PillTabs';
import { AssetIcon } from '@/tasks/parts/AssetIcon';
import { useTaskCenterRefreshOnFocus } from '@/tasks/parts/useTaskCenterRefreshOnFocus';
import { LEDGER_TABS, buildLedgerRows, type LedgerListRow, type LedgerTab } from './ledgerRows';

/**
 * The order matters: the screen takes the results apart by position, as points, tokens and orders.
 * `pull` uses the same list, so both stay in step.
 */
const ledgerQueries = (locale: AppLocale) =>
  [pointsLedgerQuery(locale), rewardsLedgerQuery(locale), exchangeOrdersQuery()] as const;
/**
 * Made once, outside the component, because the focus hook reads again whenever it gets a new
 * function. The language is asked for at the call, so a change is still noticed.
 */
const pull = () => pullTaskCenter(...ledgerQueries(language.get()));

/** Every point and token that has come or gone, the newest first. */
export function TaskRewardsLedgerScreen() {
  const t = useTexts();
  const zone = useStore(timeZone);
  const locale = useStore(language);
  const [tab, setTab] = useState<LedgerTab>('all');
  const [points, tokens, orders] = useQueries({ queries: ledgerQueries(locale) });
  useTaskCenterRefreshOnFocus(pull);
  // An empty ledger is still an array and counts as loaded; without one of the three the list
  // would look complete but lack rows.
  const isWhole = points.data && tokens.data && orders.data;
  const query = {
    data: isWhole && { points: points.data, tokens: tokens.data, orders: orders.data },
    error: points.error ?? tokens.error ?? orders.error,
    refetch: refreshTaskCenter,
  };
  return (
    <ListPage title={t('taskCenter.rewards.ledgerTitle')}>
      <View style={styles.tabs}>
        <PillTabs
          active={tab}
          onChange={setTab}
          tabs={LEDGER_TABS.map((key) => ({ key, label: t(`taskCenter.ledgerTabs.${key}`) }))}
        />
      </View>
      <Loaded query={query} failed="assets.loadFailed">
        {(ledgers) => (
          <CardList
            key={tab}
            rows={buildLedgerRows(ledgers, tab, t, locale, zone)}
            keyOf={({ id }) => id}
            renderRow={(row) => <LedgerRow row={row} />}
            onRefresh={pull}
            empty={<EmptyState icon="receipt-outline" title={t('taskCenter.pointsDetail.empty')} />}
          />
        )}
      </Loaded>
    </ListPage>
  );
}

/**
 * The date is held to one line, while the amount may wrap, so that a long one can be read in full.
 */
function LedgerRow({ row }: { row: LedgerListRow }) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={common.pictureRow}>
      <AssetIcon asset={row.asset} size={40} />
      <View style={styles.texts}>
        <Text style={common.rowTitle}>{row.title}</Text>
        <Text numberOfLines={1} style={common.subText}>
          {row.meta}
        </Text>
      </View>
      <Text
        style={[common.rowTitleMedium, styles.amount, row.income && { color: theme.v9.income }]}
      >
        {row.amountText}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  tabs: { paddingHorizontal: 16, paddingBottom: 12 },
  // A date stands in one line; a long amount takes several.
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 0, minWidth: 104, gap: 2 },
  amount: { flexShrink: 1, textAlign: 'right' },
});
