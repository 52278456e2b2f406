/*
 * Turns the two ledgers and the exchange orders into ready-to-show rows for one tab.
 * `buildLedgerRows` picks the sources for the tab, gives each row a title, a signed amount and a
 * date, and sorts the result newest first. In English, titles come from the translations where the
 * kind or the server's title is known; otherwise the server's own text is shown.
 */
import type {
  TaskCenterExchangeOrder,
  TaskCenterLedgerEntry,
} from '@/foundation/api/taskCenter/points';
import type { AppLocale } from '@/foundation/i18n/language';
import type { PlainTextKey, Translate } from '@/foundation/i18n/texts';
import { timeZone } from '@/foundation/time/present';
import { formatBalance, isNegativeAmount, absoluteAmount } from '@/tasks/parts/amounts';
import { formatTaskCenterDateTime } from '@/tasks/parts/times';

const BY_KIND: Partial<Record<string, PlainTextKey>> = {
  checkin: 'taskCenter.ledger.checkin',
  newbie_task: 'taskCenter.ledger.newbieTask',
  ix_task: 'taskCenter.ledger.ixTask',
  chest_open: 'taskCenter.ledger.chestOpen',
  invite_tier: 'taskCenter.ledger.inviteReward',
  lottery: 'taskCenter.ledger.lotteryReward',
  exchange: 'taskCenter.rewards.exchangeOrderTitle',
  points_to_token: 'taskCenter.rewards.exchangeOrderTitle',
  payout: 'taskCenter.ledger.payout',
  payout_lock: 'taskCenter.ledger.payout',
  payout_unlock: 'taskCenter.ledger.payout',
  adjust: 'taskCenter.ledger.adjust',
  risk_clawback: 'taskCenter.ledger.riskClawback',
};
/** Some servers send Chinese titles only. */
const BY_TITLE: Partial<Record<string, PlainTextKey>> = {
  '发布 Post': 'taskCenter.ledger.interactionPost',
  点赞内容: 'taskCenter.ledger.interactionLike',
  评论内容: 'taskCenter.ledger.interactionComment',
  转发内容: 'taskCenter.ledger.interactionRepost',
  关注用户: 'taskCenter.ledger.interactionFollow',
  关注指定账号: 'taskCenter.ledger.interactionFollowDesignated',
};

export function localizedLedgerTitle(
  { title, bizType }: Pick<TaskCenterLedgerEntry, 'title' | 'bizType'>,
  t: Translate,
  locale: AppLocale,
): string {
  const said = title || bizType;
  // The kind goes before the title, which is trimmed for the lookup. Other languages show what the
  // server sent.
  const key = locale === 'en' ? (BY_KIND[bizType] ?? BY_TITLE[said.trim()]) : undefined;
  return key ? t(key) : said;
}

export interface LedgerListRow {
  id: string;
  title: string;
  meta: string;
  amountText: string;
  /** Empty for points. */
  asset: string;
  income: boolean;
  /** Ms; 0 without a date. */
  sortAt: number;
}

export interface Ledgers {
  points: readonly TaskCenterLedgerEntry[];
  tokens: readonly TaskCenterLedgerEntry[];
  orders: readonly TaskCenterExchangeOrder[];
}

export const LEDGER_TABS = ['all', 'income', 'redeem', 'settle'] as const;
export type LedgerTab = (typeof LEDGER_TABS)[number];

const isPayoutEntry = ({ bizType }: Pick<TaskCenterLedgerEntry, 'bizType'>): boolean =>
  /^payout(_lock|_unlock)?$/.test(bizType);

/**
 * A text that is no date is shown as it came and sorts as 0, thus after the dated rows.
 */
const dated = (createdAt: string, zone: string) => ({
  meta: formatTaskCenterDateTime(createdAt, zone),
  sortAt: Date.parse(createdAt) || 0,
});

export function buildLedgerRows(
  { points, tokens, orders }: Ledgers,
  tab: LedgerTab,
  t: Translate,
  locale: AppLocale,
  zone = timeZone.get(),
): LedgerListRow[] {
  const unit = t('taskCenter.checkin.pointsUnit');
  // Ids from different sources may coincide; the prefix keeps the list's keys apart.
  const rowOf = (prefix: string, entry: TaskCenterLedgerEntry, unitOfRow: string) => {
    // Whatever lacks a minus counts as income, '0' and '+5' alike.
    const income = !isNegativeAmount(entry.delta);
    // The sign is taken off here and put in front again below, so that a plus shows too: '1000'
    // becomes +1,000.
    const size = formatBalance(absoluteAmount(entry.delta), 6);
    return {
      id: prefix + entry.id,
      title: localizedLedgerTitle(entry, t, locale),
      amountText: `${income ? '+' : '-'}${size} ${unitOfRow}`,
      asset: entry.asset,
      income,
      ...dated(entry.createdAt, zone),
    };
  };
  const ofPoints = () => points.map((entry) => rowOf('p-', entry, unit));
  const ofTokens = (isWanted: (entry: TaskCenterLedgerEntry) => boolean = () => true) =>
    tokens.filter(isWanted).map((entry) => rowOf('r-', entry, entry.asset));
  const ofOrders = () =>
    orders.map(({ id, pointsSpent, tokenAmount, asset, createdAt }) => {
      // `formatBalance` drops closing zeros, so they are filled up again: '1' becomes 1.00 and
      // '2.5' becomes 2.50.
      const [whole = '', behind = ''] = formatBalance(tokenAmount).split('.');
      const got = `${whole}.${behind.padEnd(2, '0')} ${asset}`;
      return {
        id: `e-${id}`,
        title: t('taskCenter.rewards.exchangeOrderTitle'),
        amountText: `-${formatBalance(pointsSpent)} ${unit} → +${got}`,
        asset,
        income: false,
        ...dated(createdAt, zone),
      };
    });
  // Functions, so that only the chosen tab's rows are built. "all" leaves out the orders, whose
  // points and tokens already stand in the ledgers.
  const rows = {
    all: () => [...ofPoints(), ...ofTokens()],
    income: () => [...ofPoints(), ...ofTokens()].filter(({ income }) => income),
    redeem: () => [...ofOrders(), ...ofTokens(({ bizType }) => bizType === 'exchange')],
    settle: () => ofTokens(isPayoutEntry),
  }[tab]();
  // Sorts in place, which touches no input, as every tab builds a new array first.
  return rows.sort((one, other) => other.sortAt - one.sortAt);
}
