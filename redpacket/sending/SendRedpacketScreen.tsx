import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { requestChatFollowLatest } from '@/chat/core/followLatest';
import type { RedpacketType } from '@/foundation/api/redpackets';
import { tokenKeyOf } from '@/foundation/api/walletTokens';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { PillTabs } from '@/foundation/ui/PillTabs';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { groupMemberOptionsQuery } from '@/social/groups/members/memberOptions';
import { problemOf, typedAmount } from '@/wallet/screens/paying/amount';
import { paymentTokenOf } from '@/wallet/screens/paying/paymentToken';
import { useTokenRows } from '@/wallet/screens/tokens/useTokenRows';
import { useActiveWallet } from '@/wallet/screens/useActiveWallet';
import { redpacketErrorText } from '../rules/errorText';
import { createQuote } from './createQuote';
import { PaymentSheet, type Payment } from './PaymentSheet';
import { RecipientSheet, TokenSheet } from './pickers';
import { hasCount, isReady, typedCount, TYPE_NAMES, type RedpacketForm } from './sendForm';

const TYPES: readonly RedpacketType[] = ['lucky', 'average', 'exclusive'];
const LONGEST_COVER = 30;

async function quoteOrTell(...[form, chat, cover]: Parameters<typeof createQuote>) {
  try {
    return await createQuote(form, chat, cover);
  } catch (error) {
    showToast({ type: 'error', text1: redpacketErrorText(error, 'create') });
    return undefined;
  }
}

/** Fills a red packet for the chat that it was opened from. */
export function SendRedpacketScreen({ route }: ScreenProps<'ChatRedPacketTokenPicker'>) {
  const { chatId, chatType } = route.params;
  const isGroup = chatType === 'group';
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const address = useActiveWallet()?.walletAddress;
  const tokens = useTokenRows(address, null);
  const others = useQuery({ ...groupMemberOptionsQuery(chatId), enabled: isGroup });

  const [chosen, setChosen] = useState<string>();
  const [type, setType] = useState<RedpacketType>(isGroup ? 'lucky' : 'average');
  const [amount, setAmount] = useState('');
  const [count, setCount] = useState('');
  const [cover, setCover] = useState('');
  const [recipient, setRecipient] = useState<RedpacketForm['recipient']>();
  const [open, setOpen] = useState<'tokens' | 'recipients' | null>(null);
  const [isCreating, setCreating] = useState(false);
  const [payment, setPayment] = useState<Payment | null>(null);

  const rows = tokens.data ?? [];
  const row = rows.find((one) => tokenKeyOf(one) === chosen) ?? rows[0];
  const token = row && address ? paymentTokenOf(row, address) : undefined;
  const memberCount = others.data && others.data.length + 1;
  const form: RedpacketForm = { isGroup, type, amount, count, recipient, token, memberCount };
  const isTooMuch = token && problemOf(amount, token) === 'exceedsBalance';
  const isTooMany = memberCount !== undefined && Number(count) > memberCount;

  const create = async () => {
    setCreating(true);
    const quote = await quoteOrTell(form, { chatId, chatType }, cover);
    setCreating(false);
    if (quote && token) setPayment({ quote, token });
  };
  const finish = () => {
    setPayment(null);
    const conversationID = `${isGroup ? 'GROUP' : 'C2C'}${chatId}`;
    requestChatFollowLatest({ conversationID, source: 'redpacket-send' });
    navigation.goBack();
  };
  const field = [common.bodyText, styles.field];
  const colors = { placeholderTextColor: theme.v9.textSub };

  return (
    <Page
      title={t('assets.redpacket.sendTitle')}
      footer={
        <Button
          kind="danger"
          label={t('assets.redpacket.sendConfirm')}
          disabled={!isReady(form)}
          loading={isCreating}
          onPress={() => void create()}
        />
      }
    >
      {isGroup && (
        <PillTabs
          tabs={TYPES.map((key) => ({ key, label: t(TYPE_NAMES[key]) }))}
          active={type}
          onChange={setType}
        />
      )}
      <ListGroup>
        <ListRow
          title={t('assets.redpacket.tokenLabel')}
          value={
            token?.symbol ??
            t(
              !address
                ? 'assets.noWalletBound'
                : tokens.isError
                  ? 'loading.retry'
                  : 'assets.redpacket.pickToken',
            )
          }
          chevron
          onPress={() => (rows.length ? setOpen('tokens') : void tokens.refetch())}
        />
        <ListRow
          title={t('assets.redpacket.amountLabel')}
          right={
            <TextInput
              {...colors}
              aria-label={t('assets.redpacket.amountLabel')}
              inputMode="decimal"
              placeholder="0.00"
              value={amount}
              onChangeText={(typed) => setAmount((before) => typedAmount(before, typed))}
              style={field}
            />
          }
        />
        {hasCount(form) && (
          <ListRow
            title={t('assets.redpacket.countLabel')}
            right={
              <TextInput
                {...colors}
                aria-label={t('assets.redpacket.countLabel')}
                inputMode="numeric"
                placeholder={t('assets.redpacket.countPlaceholder')}
                value={count}
                onChangeText={(typed) => setCount(typedCount(typed))}
                style={field}
              />
            }
          />
        )}
        {type === 'exclusive' && (
          <ListRow
            title={t('assets.redpacket.targetUserLabel')}
            value={recipient?.displayName ?? t('assets.redpacket.pickRecipientHint')}
            chevron
            onPress={() => setOpen('recipients')}
          />
        )}
      </ListGroup>
      {isTooMuch ? (
        <Text role="alert" style={common.dangerText}>
          {t('assets.redpacket.walletBalanceInsufficient')}
        </Text>
      ) : null}
      {hasCount(form) && memberCount !== undefined ? (
        <Text style={[common.subText, isTooMany && { color: theme.v9.dangerText }]}>
          {t('assets.redpacket.countMemberHint', { count: memberCount })}
        </Text>
      ) : null}
      <Text style={common.fieldLabel}>{t('assets.redpacket.coverLabel')}</Text>
      <TextInput
        {...colors}
        aria-label={t('assets.redpacket.coverLabel')}
        maxLength={LONGEST_COVER}
        placeholder={t('assets.redpacket.coverDefault')}
        value={cover}
        onChangeText={setCover}
        style={common.input}
      />
      <View style={styles.total}>
        <Text numberOfLines={1} adjustsFontSizeToFit style={[common.titleLg, styles.amount]}>
          {amount || '0.00'}
        </Text>
        <Text style={common.subText}>{token?.symbol}</Text>
      </View>
      <TokenSheet
        visible={open === 'tokens'}
        rows={rows}
        onClose={() => setOpen(null)}
        onChoose={(next) => {
          setChosen(tokenKeyOf(next));
          setOpen(null);
        }}
      />
      <RecipientSheet
        visible={open === 'recipients'}
        people={others.data ?? []}
        onClose={() => setOpen(null)}
        onChoose={(next) => {
          setRecipient(next);
          setOpen(null);
        }}
      />
      <PaymentSheet payment={payment} onBack={() => setPayment(null)} onDone={finish} />
    </Page>
  );
}

const styles = StyleSheet.create({
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    marginVertical: -12,
    textAlign: 'right',
    outlineWidth: 0,
  },
  total: { alignItems: 'center', paddingTop: 20, gap: 4 },
  amount: { fontSize: 40, lineHeight: 48 },
});
