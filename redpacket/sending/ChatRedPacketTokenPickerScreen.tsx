import { useIsFocused, useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useCallback, useEffect, useState } from 'react';
import { Keyboard, StyleSheet } from 'react-native';
import { requestChatFollowLatest } from '@/chat/core/followLatest';
import { buildChatConversationID } from '@/foundation/chat/conversationIds';
import type { RedpacketType } from '@/foundation/api/redpackets';
import { tokenKeyOf } from '@/foundation/api/wallet/tokens';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { Page } from '@/foundation/ui/page/Page';
import { PillTabs } from '@/foundation/ui/PillTabs';
import { Tappable } from '@/foundation/ui/Tappable';
import { toastFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';
import { groupMemberOptionsQuery } from '@/social/groups/members/groupMemberOptions';
import { NoWalletState } from '@/wallet/screens/adding/NoWalletState';
import { paymentTokenOf } from '@/wallet/screens/paying/paymentToken';
import { useTokenRows } from '@/wallet/screens/tokens/useTokenRows';
import { useActiveWallet } from '@/wallet/screens/useActiveWallet';
import { paymentNews } from '@/redpacket/funding/paymentNews';
import { mapRedpacketApiError } from '@/redpacket/rules/mapRedpacketApiError';
import { requestRedpacketQuote } from './requestRedpacketQuote';
import { RedpacketPaymentSheet, type RedpacketPayment } from './RedpacketPaymentSheet';
import { ExclusiveRedpacketRecipientPicker } from './ExclusiveRedpacketRecipientPicker';
import { RedpacketFields, type Choice } from './RedpacketFields';
import {
  emptyDraft,
  canSubmitRedpacket,
  TYPE_NAMES,
  type RedpacketDraft,
  type RedpacketForm,
} from './sendForm';
import { RedpacketTokenPicker } from './RedpacketTokenPicker';

const TYPES: readonly RedpacketType[] = ['lucky', 'average', 'exclusive'];

/** Fills a red packet for the chat that it was opened from. */
export function ChatRedPacketTokenPickerScreen({ route }: ScreenProps<'ChatRedPacketTokenPicker'>) {
  const { chatId, chatType } = route.params;
  const isGroup = chatType === 'group';
  const t = useTexts();
  const navigation = useNavigation();
  const address = useActiveWallet()?.walletAddress;
  const tokens = useTokenRows(address, null);
  const others = useQuery({ ...groupMemberOptionsQuery(chatId), enabled: isGroup });

  const [draft, setDraft] = useState(() => emptyDraft(isGroup));
  const change = (part: Partial<RedpacketDraft>) => setDraft((before) => ({ ...before, ...part }));
  const [chosen, setChosen] = useState<string>();
  const [open, setOpen] = useState<Choice | null>(null);
  const [payment, setPayment] = useState<RedpacketPayment | null>(null);
  const [isPaying, setPaying] = useState(false);
  const reported = useStore(paymentNews)?.funding.redpacketId;

  const rows = tokens.data ?? [];
  // The token that is offered first stays selected when the list is read and sorted again.
  if (chosen === undefined && rows[0]) setChosen(tokenKeyOf(rows[0]));
  const row = rows.find((one) => tokenKeyOf(one) === chosen) ?? rows[0];
  const token = row && address ? paymentTokenOf(row, address) : undefined;
  const memberCount = others.data && others.data.length + 1;
  const form: RedpacketForm = { ...draft, isGroup, token, memberCount };

  const { run: create, isRunning: isCreating } = useAction(
    async () => {
      if (!token || !canSubmitRedpacket(form)) return;
      Keyboard.dismiss();
      setPayment({ quote: await requestRedpacketQuote(form, { chatId, chatType }), token });
      setPaying(true);
    },
    toastFailure((error) => mapRedpacketApiError(error, 'giving')),
  );
  const leave = useCallback(() => {
    const conversationID = buildChatConversationID(chatId, chatType);
    requestChatFollowLatest({ conversationID, source: 'redpacket-send' });
    navigation.goBack();
  }, [chatId, chatType, navigation]);
  const finish = () => {
    setPayment(null);
    leave();
  };
  // A wallet may pay although the user had left it: they must not send the red packet again.
  const isPaidAfterAll = !isPaying && payment?.quote.redpacketId === reported && !!reported;
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isPaidAfterAll && isFocused) leave();
  }, [isPaidAfterAll, isFocused, leave]);
  const openPicker = (what: Choice) => {
    if (what === 'tokens' && rows.length === 0) return void tokens.refetch();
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
  if (!address) {
    return (
      <Page title={t('assets.redpacket.sendTitle')} right={history}>
        <NoWalletState subtitle={t('assets.redpacket.sendNeedsWallet')} />
      </Page>
    );
  }
  return (
    <Page
      title={t('assets.redpacket.sendTitle')}
      right={history}
      footer={
        <Button
          kind="danger"
          label={t('assets.redpacket.sendConfirm')}
          disabled={!canSubmitRedpacket(form)}
          loading={isCreating}
          onPress={() => void create()}
        />
      }
    >
      {isGroup && (
        <PillTabs
          tabs={TYPES.map((key) => ({ key, label: t(TYPE_NAMES[key]) }))}
          active={draft.type}
          onChange={(next) => !isCreating && change({ type: next, recipient: undefined })}
        />
      )}
      <RedpacketFields
        form={form}
        withoutToken={
          tokens.isFetching ? '…' : t(tokens.error ? 'loading.retry' : 'assets.emptyFungible')
        }
        isLocked={isCreating}
        onChange={change}
        onChoose={openPicker}
        onSubmit={() => void create()}
      />
      <RedpacketTokenPicker
        visible={open === 'tokens'}
        rows={rows}
        onClose={() => setOpen(null)}
        onSelect={(next) => {
          setChosen(tokenKeyOf(next));
          setOpen(null);
        }}
      />
      <ExclusiveRedpacketRecipientPicker
        visible={open === 'recipients'}
        groupId={chatId}
        selectedUserId={draft.recipient?.userId}
        onClose={() => setOpen(null)}
        onSelect={(next) => {
          change({ recipient: next });
          setOpen(null);
        }}
      />
      <RedpacketPaymentSheet
        payment={isPaying && isFocused ? payment : null}
        onBack={() => setPaying(false)}
        onDone={finish}
      />
    </Page>
  );
}

const styles = StyleSheet.create({
  tool: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
