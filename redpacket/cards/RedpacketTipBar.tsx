import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text } from 'react-native';
import { readChatStoreMessageList } from '@/chat/history/currentConversation';
import type { CardKind, CardProps } from '@/chat/kinds/cards/cardKind';
import { cardRecordOf, readCustomMessageWords } from '@/platform/im/customPayload';
import { ChatLine } from '@/chat/kinds/lines/ChatLine';
import { useTexts, type Translate } from '@/foundation/i18n/texts';
import { myId } from '@/foundation/session/perAccount';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import type { V9Colors } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { Tappable } from '@/foundation/ui/Tappable';
import { formatRedpacketAmount } from '@/redpacket/rules/amounts';
import {
  parseRedpacketSettlementMessagePayload,
  parseRedpacketTipPayload,
  parseRedpacketTipFromDescription,
  type RedpacketTipPayload,
} from './cardPayloads';
import { isAboutMyPayment } from './waitingNews';

const FAILURES = {
  on_chain_reverted: 'assets.redpacket.tipFundFailedReverted',
  validation_failed: 'assets.redpacket.tipFundFailedValidation',
  confirm_timeout: 'assets.redpacket.tipFundFailedTimeout',
} as const;

function resolveTipText(tip: RedpacketTipPayload, t: Translate): string {
  const { tipType, claimer: name, sender, failReason, refundAmount, symbol } = tip;
  switch (tipType) {
    case 'fund_failed':
      return t(failReason ? FAILURES[failReason] : 'assets.redpacket.tipFundFailed');
    case 'completed':
      return t('assets.redpacket.cardBystanderEmpty');
    case 'expired':
      return t('assets.redpacket.tipExpired', {
        amount: formatRedpacketAmount(refundAmount),
        symbol,
      });
    case 'claim':
      if (tip.claimerId && tip.claimerId === myId()) return t('assets.redpacket.tipClaimOwn');
      if (sender) return t('assets.redpacket.tipExclusiveClaimNamed', { name, sender });
      return t(`assets.redpacket.${tip.isExclusive ? 'tipExclusiveClaim' : 'tipClaim'}`, { name });
  }
}

interface Tip extends RedpacketTipPayload {
  /** The payment of somebody else has failed: only they can do anything about it. */
  isForGiver: boolean;
}

const isEnd = ({ tipType }: RedpacketTipPayload) =>
  tipType === 'completed' || tipType === 'expired';

/** The notice of the end says everything that the tip does, and more. */
const hasSettlement = ({ redpacketId }: RedpacketTipPayload) =>
  readChatStoreMessageList().some(
    (message) =>
      parseRedpacketSettlementMessagePayload(cardRecordOf(message))?.redpacketId === redpacketId,
  );

function RedpacketTipBar({ card, message }: CardProps<Tip>) {
  const text = resolveTipText(card, useTexts());
  if (!isSystemImAccount(message.conversationID)) return <ChatLine>{text}</ChatLine>;
  return <TipPill tip={card} text={text} />;
}

const LOOKS: Record<
  RedpacketTipPayload['tipType'],
  readonly [icon: IconName, color: keyof V9Colors]
> = {
  claim: ['gift', 'dangerText'],
  completed: ['checkmark-circle', 'income'],
  expired: ['time-outline', 'textSub'],
  fund_failed: ['alert-circle', 'dangerText'],
};

/** A tip. Among Vorna's notices it opens its red packet, whose chat may be another one. */
function TipPill({ tip, text }: { tip: RedpacketTipPayload; text: string }) {
  const { redpacketId, tipType } = tip;
  const { v9 } = useAppTheme().theme;
  const navigation = useNavigation();
  const [icon, color] = LOOKS[tipType];
  return (
    <Tappable
      disabled={!redpacketId}
      onPress={() => navigation.navigate('RedpacketDetail', { redpacketId })}
      style={[styles.pill, { backgroundColor: v9.bgCard, borderColor: v9.divider }]}
    >
      <Icon name={icon} size={16} color={v9[color]} />
      <Text style={[styles.text, { color: v9[color] }]}>{text}</Text>
      {redpacketId ? <Icon name="chevron-forward" size={12} color={v9.textSub} /> : null}
    </Tappable>
  );
}

export const redpacketTip: CardKind<Tip> = {
  read(record, message) {
    const tip =
      Object.keys(record).length > 0
        ? parseRedpacketTipPayload(record)
        : parseRedpacketTipFromDescription(readCustomMessageWords(message));
    return (
      tip && { ...tip, isForGiver: tip.tipType === 'fund_failed' && !isAboutMyPayment(message) }
    );
  },
  // How it ended stands on the card itself, and in a notice to its sender.
  placement(tip, { conversationID }) {
    const isSaid = isEnd(tip) && (!isSystemImAccount(conversationID) || hasSettlement(tip));
    return isSaid || tip.isForGiver ? 'hidden' : 'line';
  },
  Element: RedpacketTipBar,
  preview: (tip, t) =>
    isEnd(tip) || tip.isForGiver ? t('preview.redpacketNotice') : resolveTipText(tip, t),
  actions: () => [],
};

const styles = StyleSheet.create({
  pill: {
    alignSelf: 'center',
    minHeight: 44,
    maxWidth: '90%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderRadius: 22,
    borderWidth: StyleSheet.hairlineWidth,
  },
  text: { flexShrink: 1, ...typography.small, fontWeight: '500' },
});
