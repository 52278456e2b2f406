/*
 * Shows what has been paid out to the user, what is still building up per asset, and the wallet
 * that receives it. The rewards and the ledger are two queries joined into one, so the page
 * appears when both have data. The ledger feeds the hero and the three tiles through
 * summarizePayouts, and the balances feed the progress list. The wallet row has a query of its
 * own, so a failure there does not take down the rest of the page.
 */
import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import payoutWallet from '@/assets/task-center/payout-wallet.svg';
import { payoutAddressQuery } from '@/foundation/api/payoutWallet';
import {
  rewardsLedgerQuery,
  taskCenterRewardsQuery,
  type TaskCenterRewardBalance,
} from '@/foundation/api/taskCenter/points';
import { pullTaskCenter, refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { timeZone } from '@/foundation/time/present';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { Page } from '@/foundation/ui/page/Page';
import { formatBalance } from '@/tasks/parts/amounts';
import { AssetIcon } from '@/tasks/parts/AssetIcon';
import { SectionHeader } from '@/tasks/parts/SectionHeader';
import { useTaskCenterRefreshOnFocus } from '@/tasks/parts/useTaskCenterRefreshOnFocus';
import { formatWalletAddress } from '@/wallet/core/assets/format';
import { BindSolanaWalletModal } from './BindSolanaWalletModal';
import {
  isPayoutSuccess,
  isProgressAsset,
  summarizePayouts,
  settlementStatus,
} from './settlements';

/**
 * Serves both the pull gesture and the refresh on focus. It reads the language when called, so it
 * can stand outside the component and still ask for the current one.
 */
const pull = () => pullTaskCenter(taskCenterRewardsQuery(), rewardsLedgerQuery(language.get()));

/** The payouts to the user's wallet, and those that are pending. */
export function TaskSettlementScreen() {
  const t = useTexts();
  // Subscribed to, so that the dates in the tiles are worked out again when the time zone changes.
  const zone = useStore(timeZone);
  const common = commonStylesFor(useAppTheme().theme);
  const balances = useQuery(taskCenterRewardsQuery());
  // The language is part of the request, and a change of it renders the page again with the
  // matching query.
  const ledger = useQuery(rewardsLedgerQuery(useStore(language)));
  useTaskCenterRefreshOnFocus(pull);
  // Has the shape of a single query for Loaded. The data stays undefined until both parts are
  // there; empty lists are truthy and count as loaded. If both fail, the error of the ledger is
  // the one passed on.
  const all = {
    data: ledger.data && balances.data && { entries: ledger.data, owned: balances.data },
    error: ledger.error ?? balances.error,
    refetch: refreshTaskCenter,
  };
  return (
    <Page title={t('taskCenter.settlement.title')} onRefresh={pull}>
      <Loaded query={all} failed="assets.loadFailed">
        {({ entries, owned }) => {
          // Gets the zone from the store explicitly, instead of leaving it to the default that is
          // read without a subscription.
          const { lastDate, lastAmount, total } = summarizePayouts(entries, zone);
          return (
            <>
              <View style={styles.hero}>
                <Image aria-hidden source={payoutWallet} style={styles.picture} />
                <Text role="heading" style={[common.titleMd, styles.centred]}>
                  {t(
                    entries.some(isPayoutSuccess)
                      ? 'taskCenter.settlement.heroTitle'
                      : 'taskCenter.settlement.heroWaits',
                  )}
                </Text>
              </View>
              <View style={styles.tiles}>
                <Tile value={lastDate} label={t('taskCenter.settlement.lastDate')} />
                <Tile value={lastAmount} label={t('taskCenter.settlement.lastAmount')} />
                <Tile value={total} label={t('taskCenter.settlement.total')} />
              </View>
              <SectionHeader title={t('taskCenter.settlement.progress')} />
              <SettlementProgress balances={owned.filter(isProgressAsset)} />
              <Text style={common.cardHint}>{t('taskCenter.settlement.thresholdCaption')}</Text>
              <PayoutWallet />
            </>
          );
        }}
      </Loaded>
    </Page>
  );
}

/**
 * The value may hold several lines, as the total has one line for each asset.
 */
function Tile({ value, label }: { value: string; label: string }) {
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <View style={[common.card, styles.tile]}>
      <Text style={[common.fieldLabel, styles.centred]}>{value}</Text>
      <Text style={[common.subText, styles.centred]}>{label}</Text>
    </View>
  );
}

/**
 * Expects balances already filtered by isProgressAsset, so an empty list means that nothing is
 * available or locked, and not that loading goes on.
 */
function SettlementProgress({ balances }: { balances: readonly TaskCenterRewardBalance[] }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  // The keys are the results of settlementStatus. A new status needs a colour here and a text
  // under the same name.
  const colors = { blocked: v9.dangerText, ready: v9.income, accumulating: v9.textSub };
  // Without this case the section would be a title above an empty group.
  if (balances.length === 0) {
    return (
      <View style={common.card}>
        <Text style={[common.subText, styles.centred]}>
          {t('taskCenter.settlement.emptyProgress')}
        </Text>
      </View>
    );
  }
  return (
    <ListGroup>
      {balances.map((balance) => {
        // One value picks both the colour and the text of the row. A balance with 6 available and
        // no block gives 'ready', and so the income colour.
        const status = settlementStatus(balance);
        return (
          <ListRow
            key={balance.asset}
            left={<AssetIcon asset={balance.asset} />}
            title={balance.asset}
            subtitle={t('taskCenter.settlement.availableLocked', {
              available: formatBalance(balance.available, 4),
              locked: formatBalance(balance.locked, 4),
            })}
            right={
              <Text style={[common.subText, styles.status, { color: colors[status] }]}>
                {t(`taskCenter.settlement.${status}`)}
              </Text>
            }
          />
        );
      })}
    </ListGroup>
  );
}

/**
 * The row has four states: a shortened address, an offer to retry, loading, and unbound. Its press
 * depends on them as well: it opens the dialog once the answer is known and otherwise asks for it
 * again.
 */
function PayoutWallet() {
  const t = useTexts();
  // bindPayoutWallet writes the new address into the cache under this query's key, so the row and
  // the dialog change after a binding without another request.
  const address = useQuery(payoutAddressQuery());
  // Kept beside the query, since the dialog is mounted all the time and is just told whether to be
  // visible.
  const [isOpen, setOpen] = useState(false);
  // Until the bound address is loaded, no wallet can be bound.
  const isKnown = address.data !== undefined;
  // A known answer without an address means unbound. Undefined means that no answer has come yet,
  // which must not be shown as unbound.
  const unbound = isKnown ? t('taskCenter.settlement.badgeUnbound') : t('loading.text');
  return (
    <>
      <ListGroup>
        <ListRow
          icon="wallet-outline"
          title={t('taskCenter.settlement.payoutWallet')}
          value={
            address.data
              ? formatWalletAddress(address.data)
              : address.isError
                ? t('loading.retry')
                : unbound
          }
          chevron={isKnown}
          onPress={() => (isKnown ? setOpen(true) : void address.refetch())}
        />
      </ListGroup>
      <BindSolanaWalletModal
        visible={isOpen}
        boundAddress={address.data ?? null}
        onClose={() => setOpen(false)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  hero: { alignItems: 'center', gap: 8 },
  picture: { width: 168, height: 110 },
  centred: { textAlign: 'center' },
  tiles: { flexDirection: 'row', gap: 8 },
  // Some tiles have two amounts; their labels still stand in one line.
  tile: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 4,
    paddingHorizontal: 6,
  },
  status: { maxWidth: 120, textAlign: 'right' },
});
