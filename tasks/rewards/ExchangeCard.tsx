/*
 * Lets the user type an amount of points, or pick a share of the balance, and exchanges it for
 * tokens. Typing and picking both write `text`, from which the amount is derived on each render.
 * `confirm` checks that amount against the balance and hands it to `exchangePoints` through
 * `useAction`. That function remembers the known orders, posts the exchange under an idempotency
 * key, and can look for a new order to confirm it. Both a success and a failure lead to a refresh
 * of the Task Center.
 */
import { useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import { exchangeOrdersQuery, postTaskCenterExchange } from '@/foundation/api/taskCenter/points';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { t as say, useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { toastFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';
import { formatBalance, wholePoints } from '@/tasks/parts/amounts';
import { findNewRows } from '@/foundation/api/findNewRows';
import { fetchFresh } from '@/foundation/query/queryClient';
import { createIdempotentCall } from '@/foundation/api/idempotentCall';

const SHARES = [25, 50, 100] as const;
/** Longer numbers are no points. */
const LONGEST = 15;

/** Kept outside the page: an exchange whose answer was lost must not be forgotten when the page closes. */
const exchangeOnce = createIdempotentCall();

/**
 * Resolves to true so that `confirm` can tell a finished exchange from a failed run.
 */
async function exchangePoints(points: number): Promise<true> {
  // Must come before the post: an order already present now can't later be taken for the one made
  // by this exchange.
  const newOrders = await findNewRows(() => fetchFresh(exchangeOrdersQuery()));
  // The points are the call's input, so a repeat of the same amount can go on with the key of an
  // unanswered one. `pointsSpent` is text, hence the conversion before comparing.
  const { tokenAmount, asset } = await exchangeOnce(String(points), (key) =>
    confirmedChange(
      () => postTaskCenterExchange(points, key),
      async () => (await newOrders()).find((order) => Number(order.pointsSpent) === points),
      'taskCenter.rewards.unconfirmed',
    ),
  );
  const text2 = say('taskCenter.rewards.exchangeSuccessSub', {
    token: formatBalance(tokenAmount),
    asset,
  });
  showToast({ type: 'success', text1: say('taskCenter.rewards.exchangeSuccess'), text2 });
  await refreshTaskCenter();
  return true;
}

/** Exchanges points for tokens, one for each. */
export function ExchangeCard({ balance }: { balance: string }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  const [text, setText] = useState('');
  const [share, setShare] = useState<number>();
  const most = wholePoints(balance);
  // An empty field gives 0, which `confirm` turns away. The 15 digits that can be typed stay below
  // `Number.MAX_SAFE_INTEGER`, so the amount is exact.
  const amount = Number(text);
  const exchanging = useAction(exchangePoints, (error) => {
    toastFailure('assets.loadFailed')(error);
    // The balance shows whether the exchange has happened.
    void refreshTaskCenter();
  });

  // Rounds down, so a share never exceeds the balance: of '10.6' points 10 can be spent, and 25%
  // of them gives 2.
  const choose = (part: number) => {
    setShare(part);
    setText(String(Math.floor((most * part) / 100)));
  };
  const confirm = async () => {
    if (amount === 0) {
      return showToast({ type: 'info', text1: t('taskCenter.rewards.invalidAmount') });
    }
    if (amount > most) {
      return showToast({ type: 'error', text1: t('taskCenter.rewards.exceedBalance') });
    }
    // After a failure the amount and share stay, ready for another press; only a finished exchange
    // clears them.
    if (!(await exchanging.run(amount))) return;
    setText('');
    setShare(undefined);
  };
  return (
    <View style={[common.card, styles.card]}>
      <Text role="heading" style={common.sectionTitle}>
        {t('taskCenter.rewards.exchangeTitle')}
      </Text>
      <TextInput
        aria-label={t('taskCenter.rewards.exchangeTitle')}
        inputMode="numeric"
        placeholder={t('taskCenter.rewards.inputAmount')}
        placeholderTextColor={v9.textSub}
        maxLength={LONGEST}
        editable={!exchanging.isRunning}
        value={text}
        onChangeText={(typed) => {
          // The numeric input mode only picks a keyboard, so pasted text may hold other
          // characters. Typing also unmarks the chosen share.
          setText(typed.replace(/\D/g, ''));
          setShare(undefined);
        }}
        onSubmitEditing={() => void confirm()}
        style={[common.inputField, styles.field]}
      />
      <View style={styles.shares}>
        {SHARES.map((part) => (
          <Tappable
            key={part}
            aria-selected={share === part}
            onPress={() => choose(part)}
            style={[common.btnTonal, styles.share, share === part && { backgroundColor: v9.brand }]}
          >
            <Text style={share === part ? common.btnPrimaryText : common.btnTonalText}>
              {part === 100 ? t('taskCenter.rewards.max') : `${part}%`}
            </Text>
          </Tappable>
        ))}
      </View>
      <View style={styles.expected}>
        <Text style={[common.bodyText, styles.label]}>{t('taskCenter.rewards.expect')}</Text>
        <Text style={common.rowTitleMedium}>
          {t('taskCenter.rewards.expectVorna', { amount: formatBalance(amount, 0) })}
        </Text>
      </View>
      <View style={[styles.tip, { backgroundColor: v9.bgPage }]}>
        <Icon name="information-circle-outline" size={18} color={v9.textSub} />
        <Text style={[common.subText, styles.label]}>{t('taskCenter.rewards.tip')}</Text>
      </View>
      <Button
        block
        label={t('taskCenter.rewards.confirm')}
        loading={exchanging.isRunning}
        onPress={() => void confirm()}
      />
    </View>
  );
}

/**
 * `label` takes the free width in two rows: it pushes the expected amount to the far edge and lets
 * the tip wrap beside its icon.
 */
const styles = StyleSheet.create({
  card: { gap: 12 },
  field: { fontSize: typography.subheading.fontSize, outlineWidth: 0 },
  shares: { flexDirection: 'row', gap: 8 },
  share: { flex: 1 },
  expected: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { flex: 1 },
  tip: { flexDirection: 'row', gap: 8, padding: 12, borderRadius: 12 },
});
