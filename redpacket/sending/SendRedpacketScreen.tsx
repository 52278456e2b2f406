/*
 * Lets the user fill in a red packet and then pay for it. The typed values live in one draft; each
 * render joins it with the token, the chat kind and the member count into a form, which decides
 * what is shown and whether it may be sent. Creating gets a quote, keeps it with its token as the
 * payment and opens the payment sheet. The screen goes back to the chat when that sheet is done,
 * or when the payment store names the same red packet after the sheet was left.
 */
import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { useCallback, useEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, Text, TextInput, View } from 'react-native';
import envelope from '@/assets/redpacket/closed.svg';
import { requestChatFollowLatest } from '@/chat/core/followLatest';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import type { RedpacketType } from '@/foundation/api/redpackets';
import { tokenKeyOf } from '@/foundation/api/walletTokens';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { PillTabs } from '@/foundation/ui/PillTabs';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { groupMemberOptionsQuery } from '@/social/groups/members/memberOptions';
import { formatAvailable } from '@/wallet/core/assets/format';
import { NoWalletState } from '@/wallet/screens/adding/NoWalletState';
import { problemOf, typedAmount } from '@/wallet/screens/paying/amount';
import { paymentTokenOf } from '@/wallet/screens/paying/paymentToken';
import { useTokenRows } from '@/wallet/screens/tokens/useTokenRows';
import { useActiveWallet } from '@/wallet/screens/useActiveWallet';
import { paymentNews } from '../funding/paymentNews';
import { amountSize } from '@/wallet/core/assets/amountSize';
import { redpacketErrorText } from '../rules/errorText';
import { createQuote } from './createQuote';
import { FieldRow } from './FieldRow';
import { PaymentSheet, type Payment } from './PaymentSheet';
import { RecipientPicker } from './RecipientPicker';
import {
  emptyDraft,
  hasCount,
  isReady,
  typedCount,
  TYPE_NAMES,
  type RedpacketDraft,
  type RedpacketForm,
} from './sendForm';
import { TokenPicker } from './TokenPicker';

const TYPES: readonly RedpacketType[] = ['lucky', 'average', 'exclusive'];
const LONGEST_COVER = 30;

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
  // A chat with one person has no members to count, so nothing is fetched for it. The flag follows
  // the spread and therefore wins over one in the options.
  const others = useQuery({ ...groupMemberOptionsQuery(chatId), enabled: isGroup });
  // Null while its field is not on the screen. The amount's next key relies on that: it goes to
  // the count if there is one, else straight to the cover.
  const countField = useRef<TextInput>(null);
  const coverField = useRef<TextInput>(null);

  const [draft, setDraft] = useState(() => emptyDraft(isGroup));
  // Merges into the latest draft instead of the rendered one, so two changes before the next
  // render both survive.
  const change = (part: Partial<RedpacketDraft>) => setDraft((before) => ({ ...before, ...part }));
  // Holds a key rather than a row, so a fresh read of the list brings the new balance of the same
  // token.
  const [chosen, setChosen] = useState<string>();
  const [open, setOpen] = useState<'tokens' | 'recipients' | null>(null);
  // Stays when the user goes back from the sheet, because a late payment report is compared with
  // its red packet id.
  const [payment, setPayment] = useState<Payment | null>(null);
  const [isPaying, setPaying] = useState(false);
  const reported = useStore(paymentNews)?.funding.redpacketId;

  // Empty until the first read. Setting the state while rendering does not repeat without end,
  // since chosen is no longer undefined the next time.
  const rows = tokens.data ?? [];
  // The one that is offered first stays, however the list is sorted when it is read again.
  if (chosen === undefined && rows[0]) setChosen(tokenKeyOf(rows[0]));
  // Falls back to the first row when the chosen token has gone from the list. With no rows it is
  // undefined, and so is token.
  const row = rows.find((one) => tokenKeyOf(one) === chosen) ?? rows[0];
  const token = row && address ? paymentTokenOf(row, address) : undefined;
  // The options leave out the sender, so 4 others make 5 members. An empty list still gives 1,
  // while data that has not arrived keeps this undefined.
  const memberCount = others.data && others.data.length + 1;
  const form: RedpacketForm = { ...draft, isGroup, token, memberCount };
  const { type, amount, count, cover, recipient } = draft;
  const problem = token && problemOf(amount, token);
  const notice =
    (problem === 'unclear' && t('walletError.unclearAmount')) ||
    (problem === 'exceedsBalance' && t('assets.redpacket.walletBalanceInsufficient')) ||
    (problem === 'tooFine' && t('walletError.tooManyDecimals', { decimals: token?.decimals ?? 0 }));
  // Only colours the hint below. With 12 members, 13 is too many; an empty field gives 0 and is
  // not.
  const isTooMany = memberCount !== undefined && Number(count) > memberCount;

  const { run: create, isRunning: isCreating } = useAction(
    async () => {
      // The button is disabled for an unready form, but the send key of the cover field calls
      // create as well, so the check is repeated here.
      if (!token || !isReady(form)) return;
      Keyboard.dismiss();
      // If the quote fails, no sheet opens, the draft stays and a toast tells the error. The token
      // is stored with the quote, so a later choice in the list does not change a payment already
      // quoted.
      setPayment({ quote: await createQuote(form, { chatId, chatType }), token });
      setPaying(true);
    },
    'assets.redpacket.errorGeneric',
    (error) => showToast({ type: 'error', text1: redpacketErrorText(error, 'create') }),
  );
  // Memoised because the effect below depends on it and would otherwise run again after each
  // render.
  const leave = useCallback(() => {
    const conversationID = buildChatConversationID(chatId, chatType);
    requestChatFollowLatest({ conversationID, source: 'redpacket-send' });
    navigation.goBack();
  }, [chatId, chatType, navigation]);
  // isPaying stays true here, so isPaidAfterAll stays false and the effect does not leave a second
  // time.
  const finish = () => {
    setPayment(null);
    leave();
  };
  // A wallet may pay although it was left: whoever is still here must not send it again.
  const isPaidAfterAll = !isPaying && payment?.quote.redpacketId === reported && !!reported;
  const isFocused = useIsFocused();
  // If the report comes while another screen, such as the history, is in front, leaving waits
  // until this one has focus again. The test for a present id matters too: with neither payment
  // nor report, both sides are undefined and would be equal.
  useEffect(() => {
    if (isPaidAfterAll && isFocused) leave();
  }, [isPaidAfterAll, isFocused, leave]);
  const choose = (what: 'tokens' | 'recipients') => {
    Keyboard.dismiss();
    setOpen(what);
  };

  const history = (
    <Tappable
      aria-label={t('assets.redpacket.historyTitle')}
      onPress={() => navigation.navigate('RedpacketHistory')}
      style={styles.tool}
    >
      <Icon name="time-outline" />
    </Tappable>
  );
  // Stands after the last hook, because React needs the same hooks in the same order on each
  // render, with or without a wallet.
  if (!address) {
    return (
      <Page title={t('assets.redpacket.sendTitle')} right={history}>
        <NoWalletState subtitle={t('assets.redpacket.sendNeedsWallet')} />
      </Page>
    );
  }
  // While the quote is being made, the fields and rows are locked and a tab change is ignored.
  // Changing the tab also drops the recipient, who belongs to the exclusive type. With no tokens
  // to choose from, a tap on the token row reads the list again instead of opening an empty sheet.
  // The payment sheet gets its payment only while this screen has focus.
  return (
    <Page
      title={t('assets.redpacket.sendTitle')}
      right={history}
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
          onChange={(next) => !isCreating && change({ type: next, recipient: undefined })}
        />
      )}
      <ListGroup>
        <ListRow
          title={t('assets.redpacket.tokenLabel')}
          subtitle={
            token?.balance
              ? `${t('assets.transferAvailableBalance')}: ${formatAvailable(token.balance)}`
              : undefined
          }
          value={
            token?.symbol ??
            (tokens.isFetching ? '…' : t(tokens.error ? 'loading.retry' : 'assets.emptyFungible'))
          }
          chevron
          disabled={isCreating}
          onPress={() => (rows.length ? choose('tokens') : void tokens.refetch())}
        />
        <FieldRow
          label={t('assets.redpacket.amountLabel')}
          autoFocus
          inputMode="decimal"
          placeholder="0.00"
          readOnly={isCreating}
          returnKeyType="next"
          value={amount}
          onChangeText={(typed) => change({ amount: typedAmount(amount, typed) })}
          onSubmitEditing={() => (countField.current ?? coverField.current)?.focus()}
        />
        {hasCount(form) && (
          <FieldRow
            ref={countField}
            label={t('assets.redpacket.countLabel')}
            inputMode="numeric"
            placeholder={t('assets.redpacket.countPlaceholder')}
            readOnly={isCreating}
            returnKeyType="next"
            value={count}
            onChangeText={(typed) => change({ count: typedCount(typed) })}
            onSubmitEditing={() => coverField.current?.focus()}
          />
        )}
        {type === 'exclusive' && (
          <ListRow
            title={t('assets.redpacket.targetUserLabel')}
            value={recipient?.displayName ?? t('assets.redpacket.pickRecipientHint')}
            chevron
            disabled={isCreating}
            onPress={() => choose('recipients')}
          />
        )}
      </ListGroup>
      {notice ? (
        <Text role="alert" style={common.dangerText}>
          {notice}
        </Text>
      ) : null}
      {hasCount(form) && memberCount !== undefined ? (
        <Text style={[common.cardHint, isTooMany && { color: theme.v9.dangerText }]}>
          {t('assets.redpacket.countMemberHint', { count: memberCount })}
        </Text>
      ) : null}
      <Text style={common.fieldLabel}>{t('assets.redpacket.coverLabel')}</Text>
      <TextInput
        ref={coverField}
        aria-label={t('assets.redpacket.coverLabel')}
        maxLength={LONGEST_COVER}
        placeholder={t('assets.redpacket.coverDefault')}
        placeholderTextColor={theme.v9.textSub}
        readOnly={isCreating}
        returnKeyType="send"
        value={cover}
        onChangeText={(typed) => change({ cover: typed })}
        onSubmitEditing={() => void create()}
        style={common.input}
      />
      <View style={styles.total}>
        <Image aria-hidden source={envelope} style={styles.picture} />
        <Text numberOfLines={1} style={[common.titleLg, amountSize(amount || '0.00', 40)]}>
          {amount || '0.00'}
        </Text>
        <Text style={common.subText}>{token?.symbol}</Text>
      </View>
      <TokenPicker
        visible={open === 'tokens'}
        rows={rows}
        onClose={() => setOpen(null)}
        onSelect={(next) => {
          setChosen(tokenKeyOf(next));
          setOpen(null);
        }}
      />
      <RecipientPicker
        visible={open === 'recipients'}
        groupId={chatId}
        selectedUserId={recipient?.userId}
        onClose={() => setOpen(null)}
        onSelect={(next) => {
          change({ recipient: next });
          setOpen(null);
        }}
      />
      <PaymentSheet
        payment={isPaying && isFocused ? payment : null}
        onBack={() => setPaying(false)}
        onDone={finish}
      />
    </Page>
  );
}

const styles = StyleSheet.create({
  tool: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  total: { alignItems: 'center', paddingTop: 12, gap: 4 },
  picture: { width: 96, height: 120 },
});
