/*
 * Shows the point balance, the token rewards, the lottery draws and the exchange form, with ways
 * to the ledger, lottery and settlement pages. The balance comes from one query and the rewards
 * from another; their `Loaded` blocks are nested, so the balance can stand while the rewards still
 * load. The exchange form sits in the inner block and gets the balance as text. Returning to the
 * page and pulling it down share `pull`.
 */
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { StyleSheet, Text, View } from 'react-native';
import { taskCenterInviteQuery } from '@/foundation/api/taskCenter/invites';
import { taskCenterPointsQuery, taskCenterRewardsQuery } from '@/foundation/api/taskCenter/points';
import { pullTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { Page } from '@/foundation/ui/page/Page';
import { PointsCoin } from '@/foundation/ui/PointsCoin';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { formatBalance } from '@/tasks/parts/amounts';
import { useTaskCenterRefreshOnFocus } from '@/tasks/parts/useTaskCenterRefreshOnFocus';
import { rewardAvailable } from './rewardAvailable';
import { ExchangeCard } from './ExchangeCard';

/**
 * Stays the same function between renders; one made inside the component would set off the focus
 * read after every render.
 */
const pull = () => pullTaskCenter(taskCenterPointsQuery(), taskCenterRewardsQuery());

/** The user's rewards, and the ways to exchange points. */
export function TaskRewardsScreen() {
  const t = useTexts();
  const navigation = useNavigation();
  const common = commonStylesFor(useAppTheme().theme);
  const points = useQuery(taskCenterPointsQuery());
  const rewards = useQuery(taskCenterRewardsQuery());
  // The page also works without the number of draws.
  const draws = useQuery(taskCenterInviteQuery()).data?.availableLotteryChances ?? 0;
  useTaskCenterRefreshOnFocus(pull);
  // Undefined until the rewards have come. Amounts are cut to two digits, not rounded, so '12.999'
  // shows as 12.99 and not as 13.
  const value = rewards.data && {
    usdt: formatBalance(rewardAvailable(rewards.data, 'USDT')),
    vorna: formatBalance(rewardAvailable(rewards.data, 'VORNA')),
  };
  // The balance is shown without its fraction, as the exchange form spends whole points only:
  // '1234.9' appears as 1,234. The inner `Loaded` block ignores its argument because `value`
  // already holds the formatted rewards.
  return (
    <Page
      title={t('taskCenter.rewards.title')}
      onRefresh={pull}
      right={
        <Tappable onPress={() => navigation.navigate('TaskRewardsLedger')} style={styles.details}>
          <Text style={common.linkText}>{t('taskCenter.rewards.headerDetail')}</Text>
        </Tappable>
      }
    >
      <Loaded query={points} failed="assets.loadFailed">
        {(balance) => (
          <>
            <View style={styles.balance}>
              <PointsCoin size={64} />
              <Text {...SNUG_TEXT} style={[common.titleLg, styles.number]}>
                {formatBalance(balance, 0)}
              </Text>
              <Text style={common.subText}>{t('taskCenter.home.balanceLabel')}</Text>
            </View>
            <Loaded query={rewards} failed="assets.loadFailed">
              {() => (
                <>
                  <ListGroup>
                    <ListRow
                      title={t('taskCenter.rewards.tokenAccount')}
                      value={value && `${value.usdt} USDT · ${value.vorna} VORNA`}
                    />
                    <ListRow
                      title={t('taskCenter.home.statLottery')}
                      value={t('taskCenter.home.statUnitTimes', { v: formatBalance(draws) })}
                      chevron
                      onPress={() => navigation.navigate('TaskLottery')}
                    />
                    <ListRow
                      title={t('taskCenter.rewards.nextSettle')}
                      value={t('taskCenter.rewards.viewSettle')}
                      chevron
                      onPress={() => navigation.navigate('TaskSettlement')}
                    />
                  </ListGroup>
                  <ExchangeCard balance={balance} />
                </>
              )}
            </Loaded>
          </>
        )}
      </Loaded>
    </Page>
  );
}

/**
 * `number` stands after `titleLg` in the style list, so its size wins; the line height has to grow
 * along with the font size, or the digits may be cut off.
 */
const styles = StyleSheet.create({
  details: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 8 },
  balance: { alignItems: 'center', gap: 4, paddingVertical: 8 },
  number: { fontSize: 40, lineHeight: 48 },
});
