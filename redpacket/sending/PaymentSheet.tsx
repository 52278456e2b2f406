import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { RedpacketQuote } from '@/foundation/api/redpackets';
import { walletChainsQuery } from '@/foundation/api/wallet';
import type { ChatPaymentToken } from '@/foundation/api/walletTokens';
import { errorReason } from '@/foundation/errors/errorReason';
import { latestOnly } from '@/foundation/flow/latestOnly';
import { t as say, useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { Button } from '@/foundation/ui/Button';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { formatTokenAmount } from '@/wallet/core/assets/format';
import { cancelSigning } from '@/wallet/core/signing/signTransaction';
import { feeOfTransfer } from '@/wallet/core/transfer/sendTransfer';
import { isWalletUserRejected } from '@/wallet/core/walletError';
import { formatFeeWei } from '@/wallet/screens/paying/amount';
import { payRedpacket } from '../funding/payRedpacket';
import { redpacketErrorText } from '../rules/errorText';

export interface Payment {
  quote: RedpacketQuote;
  token: ChatPaymentToken;
}

interface PaymentSheetProps {
  /** The sheet shows as long as there is one. */
  payment: Payment | null;
  onBack(): void;
  /** It is paid, or its payment goes on without the user. */
  onDone(): void;
}

const acknowledge = (message: string) =>
  showThemedAlert({
    title: say('assets.redpacket.fundProcessingTitle'),
    message,
    buttons: [{ text: say('assets.redpacket.fundProcessingAck') }],
  });

/** True when there is nothing left to do here. */
async function pay({ quote, token }: Payment, isWanted: () => boolean): Promise<boolean> {
  try {
    const report = await payRedpacket(quote, token);
    if (report === 'pending') acknowledge(say('assets.redpacket.fundProcessingMessage'));
    else if (report === 'waiting') acknowledge(say('assets.redpacket.fundRecoveringMessage'));
    else if (report !== 'refused') {
      showToast({ type: 'success', text1: say('assets.redpacket.fundSent') });
    }
    return true;
  } catch (error) {
    if (!isWanted() || isWalletUserRejected(error)) return false;
    const failure = redpacketErrorText(error, 'create');
    if (errorReason(error) !== 'resultUnknown') {
      showToast({ type: 'error', text1: failure });
      return false;
    }
    // It may be paid: this must be read, and nobody may be asked to pay again.
    acknowledge(failure);
    return true;
  }
}

/** What the red packet costs, to the last digit, and the button that pays it. */
export function PaymentSheet({ payment, onBack, onDone }: PaymentSheetProps) {
  const t = useTexts();
  const [runs] = useState(latestOnly);
  const leave = () => {
    runs.cancel();
    cancelSigning();
    onBack();
  };
  return (
    <Sheet visible={payment !== null} onClose={leave} title={t('assets.redpacket.confirmTitle')}>
      {payment && <PaymentContent payment={payment} runs={runs} onBack={leave} onDone={onDone} />}
    </Sheet>
  );
}

interface PaymentContentProps {
  payment: Payment;
  runs: ReturnType<typeof latestOnly>;
  onBack(): void;
  onDone(): void;
}

function PaymentContent({ payment, runs, onBack, onDone }: PaymentContentProps) {
  const { quote, token } = payment;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const [isPaying, setPaying] = useState(false);
  const { data: chains } = useQuery(walletChainsQuery(true));
  const coin = chains?.find(({ chainId }) => chainId === token.chainId)?.nativeSymbol ?? '';
  const fee = useQuery({
    queryKey: ['wallet', 'fee', token.chainId, token.tokenAddress, quote.platformAddress],
    queryFn: () => feeOfTransfer({ token, toAddress: quote.platformAddress }),
    retry: false,
  });
  const inSymbol = (amount: string) => `${amount} ${quote.symbol || token.symbol}`;
  const total = inSymbol(quote.fundAmount);
  const confirm = async () => {
    const isWanted = runs.begin();
    setPaying(true);
    const isOver = await pay(payment, isWanted);
    if (!isWanted()) return;
    setPaying(false);
    if (isOver) onDone();
  };
  return (
    <>
      <View style={[styles.card, { backgroundColor: theme.v9.bgPage }]}>
        <Line name={t('assets.redpacket.principalLabel')} value={inSymbol(quote.totalAmount)} />
        <Line name={t('assets.redpacket.gasDepositLabel')} value={inSymbol(quote.gasDeposit)} />
        <Text style={common.subText}>{t('assets.redpacket.gasDepositHint')}</Text>
      </View>
      <View style={[styles.card, { backgroundColor: theme.v9.bgPage }]}>
        <Line name={t('assets.redpacket.fundAmountLabel')} value={total} isStrong />
        <Text style={common.subText}>
          {t('assets.redpacket.paymentEstimatedFee', {
            fee: fee.isPending ? '…' : formatFeeWei(fee.data, coin),
          })}
        </Text>
        <Text style={common.subText}>
          {t('assets.redpacket.paymentAvailableBalance', {
            balance: `${formatTokenAmount(token.balance)} ${token.symbol}`,
          })}
        </Text>
      </View>
      {isPaying ? (
        <Text aria-live="polite" style={[common.subText, styles.progress]}>
          {t('assets.redpacket.paymentSigning')}
        </Text>
      ) : null}
      <Button
        kind="danger"
        label={t('assets.redpacket.payTotalLabel', { amount: total })}
        loading={isPaying}
        onPress={() => void confirm()}
      />
      <Button kind="tonal" label={t(isPaying ? 'common.cancel' : 'common.back')} onPress={onBack} />
    </>
  );
}

function Line({ name, value, isStrong }: { name: string; value: string; isStrong?: boolean }) {
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <View style={styles.line}>
      <Text style={common.bodyText}>{name}</Text>
      <Text style={[isStrong ? common.sectionTitle : common.bodyText, styles.value]}>{value}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { borderRadius: 16, padding: 16, gap: 6 },
  line: { flexDirection: 'row', justifyContent: 'space-between', gap: 12 },
  value: { flexShrink: 1, textAlign: 'right' },
  progress: { textAlign: 'center' },
});
