import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import type { CardKind, CardProps } from '@/chat/kinds/cards/cardKind';
import { useTexts, type Translate } from '@/foundation/i18n/texts';
import { myId } from '@/foundation/session/perAccount';
import { v9LightColors, typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { Tappable } from '@/foundation/ui/Tappable';
import { formatRedpacketAmount } from '@/redpacket/rules/amounts';
import {
  parseRedpacketSettlementMessagePayload,
  type RedpacketSettlementPayload,
} from './cardPayloads';

const titleOf = ({ isRefunded }: RedpacketSettlementPayload, t: Translate) =>
  t(
    isRefunded
      ? 'assets.redpacket.settlementExpiredTitle'
      : 'assets.redpacket.settlementCompletedTitle',
  );

function summaryOf(card: RedpacketSettlementPayload, t: Translate): string {
  const { isRefunded, count, claimedCount, symbol } = card;
  const claimedAmount = formatRedpacketAmount(card.claimedAmount);
  const facts = { count, claimedCount, claimedAmount, symbol };
  if (!isRefunded) {
    const totalAmount = formatRedpacketAmount(card.totalAmount);
    return t('assets.redpacket.settlementSummaryCompleted', { ...facts, totalAmount });
  }
  const refundAmount = formatRedpacketAmount(card.refundAmount);
  return t('assets.redpacket.settlementSummaryRefunded', { ...facts, refundAmount });
}

/** Tells the sender how their red packet has ended. */
function RedpacketSettlementNotificationCard({ card }: CardProps<RedpacketSettlementPayload>) {
  const t = useTexts();
  const navigation = useNavigation();
  const { redpacketId } = card;
  return (
    <View style={styles.card}>
      <View style={styles.head}>
        <View style={styles.dot} />
        <Text style={styles.title}>{titleOf(card, t)}</Text>
      </View>
      <Text style={styles.summary}>{summaryOf(card, t)}</Text>
      <Tappable
        onPress={() => navigation.navigate('RedpacketDetail', { redpacketId, senderId: myId() })}
        style={styles.foot}
      >
        <Text style={styles.footText}>{t('assets.redpacket.settlementFooter')}</Text>
        <Icon name="chevron-forward" size={16} color={v9LightColors.textSub} />
      </Tappable>
    </View>
  );
}

export const redpacketSettlement: CardKind<RedpacketSettlementPayload> = {
  read: parseRedpacketSettlementMessagePayload,
  isFromVornaOnly: true,
  // In the chat of a red packet, its card says how it has ended.
  placement: (_card, { conversationID }) => (isSystemImAccount(conversationID) ? 'bare' : 'hidden'),
  Element: RedpacketSettlementNotificationCard,
  preview: titleOf,
};

const styles = StyleSheet.create({
  card: {
    width: 260,
    maxWidth: '100%',
    borderRadius: 16,
    overflow: 'hidden',
    backgroundColor: v9LightColors.bgCard,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: v9LightColors.divider,
  },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    paddingVertical: 10,
    backgroundColor: v9LightColors.danger,
  },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: v9LightColors.bgCard },
  title: {
    flexShrink: 1,
    color: v9LightColors.bgCard,
    ...typography.base,
    fontWeight: '600',
  },
  summary: { padding: 14, color: v9LightColors.textTitle, ...typography.base },
  foot: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 14,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: v9LightColors.divider,
  },
  footText: { color: v9LightColors.textTitle, ...typography.small },
});
