import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import closed from '@/assets/redpacket/closed.svg';
import opened from '@/assets/redpacket/opened.svg';
import type { CardKind, CardProps, CustomMessage } from '@/chat/kinds/cards/cardKind';
import { useTexts } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TYPES } from '@/platform/im/constants';
import { openRedpacket } from '@/redpacket/opening/openedRedpacket';
import { resolveRedpacketCoverText } from '@/redpacket/rules/resolveRedpacketCoverText';
import { collectRedpacketIdentityIds } from '@/redpacket/rules/redpacketIdentity';
import { useRedpacketColors } from '@/redpacket/rules/redpacketColors';
import { parseRedpacketCardPayload, type RedpacketCardPayload } from './cardPayloads';
import { redpacketCardQuery } from './cardQuery';
import {
  resolveRedpacketCardUi,
  forbiddenCardUi,
  type RedpacketCardUiInput,
} from './redpacketCardUi';
import { startRedpacketSettlementWatch } from './redpacketSettlementWatch';

const nameOf = ({ nameCard, nick, from }: CustomMessage) => nameCard || nick || from;

/** The facts in the message itself, until the service has sent the present state. */
const factsOf = (card: RedpacketCardPayload, message: CustomMessage): RedpacketCardUiInput => ({
  ...card,
  chatType: message.conversationType === TYPES.CONV_GROUP ? 'group' : 'c2c',
  creatorId: message.from,
  creatorNickname: nameOf(message),
  refundAmount: '',
  claims: [],
});

function RedpacketChatMessageCard({ card, message, onLongPress }: CardProps<RedpacketCardPayload>) {
  const { redpacketId } = card;
  const t = useTexts();
  const { theme } = useAppTheme();
  const colours = useRedpacketColors();
  const navigation = useNavigation();
  const { auth } = useAuth();
  const { data: packet } = useQuery(redpacketCardQuery(redpacketId));
  const isArriving = packet?.claims[0]?.status === 'pending';
  useEffect(() => {
    if (isArriving) void startRedpacketSettlementWatch(redpacketId);
  }, [isArriving, redpacketId]);
  // The service knows nothing of a payment that it has refused.
  const facts = (card.status !== 'failed' && packet) || factsOf(card, message);
  // The card was forwarded to a chat whose members may not open the red packet.
  const isForOthers = packet === null && card.status === 'funded';
  const { statusLine, isDimmed, opens, toastMessage } = isForOthers
    ? forbiddenCardUi(t)
    : resolveRedpacketCardUi(facts, collectRedpacketIdentityIds(auth), t);
  const isOpened = facts.status === 'completed' || facts.claims.length > 0;
  const pressCard = () => {
    if (toastMessage) showToast({ type: 'info', text1: toastMessage });
    else if (opens === 'details') navigation.navigate('RedpacketDetail', { redpacketId });
    else if (opens)
      openRedpacket({ card, senderName: nameOf(message), senderAvatar: message.avatar });
  };
  const cover = resolveRedpacketCoverText(card.coverText, t);
  const target = facts.targetUserNickname || t('assets.redpacket.exclusiveSomebody');
  return (
    <View style={styles.whole}>
      <Tappable
        aria-label={`${cover}, ${statusLine}`}
        onPress={pressCard}
        onLongPress={onLongPress}
        style={[styles.card, { backgroundColor: colours.ground }]}
      >
        <View style={styles.body}>
          <Image
            aria-hidden
            source={isOpened ? opened : closed}
            style={[styles.picture, isDimmed && styles.dimmed]}
          />
          <View style={styles.texts}>
            <Text
              numberOfLines={2}
              style={[styles.cover, { color: isDimmed ? colours.textSub : colours.text }]}
            >
              {cover}
            </Text>
            <Text numberOfLines={3} style={[styles.line, { color: colours.textSub }]}>
              {statusLine}
            </Text>
          </View>
        </View>
        <Text
          style={[styles.foot, { color: colours.textSub, backgroundColor: colours.groundSoft }]}
        >
          {t('assets.redpacket.cardFooter')}
        </Text>
      </Tappable>
      {facts.type === 'exclusive' && (
        <Text numberOfLines={1} style={[styles.caption, { color: theme.v9.textSub }]}>
          {t('assets.redpacket.exclusiveBubbleCaptionNamed', { name: target })}
        </Text>
      )}
    </View>
  );
}

export const redpacketCard: CardKind<RedpacketCardPayload> = {
  read: parseRedpacketCardPayload,
  placement: 'bare',
  Element: RedpacketChatMessageCard,
  preview: (card, t) => `${t('preview.redpacket')} ${resolveRedpacketCoverText(card.coverText, t)}`,
  // The card can't be copied or forwarded, nor recalled by its giver, since the red packet holds money. Those who look
  // after a group may take the giver's words away.
  actions(_card, { sequence, flow }) {
    if (sequence === undefined) return ['delete'];
    return flow === 'in' ? ['quote', 'recall', 'delete'] : ['quote', 'delete'];
  },
};

const styles = StyleSheet.create({
  whole: { width: 232, maxWidth: '100%' },
  card: { borderRadius: 16, overflow: 'hidden' },
  body: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  dimmed: { opacity: 0.5 },
  picture: { width: 36, height: 45 },
  texts: { flex: 1, gap: 2 },
  cover: { ...typography.large, fontWeight: '600' },
  line: { ...typography.caption },
  foot: {
    paddingHorizontal: 14,
    paddingVertical: 6,
    ...typography.tiny,
  },
  caption: { marginTop: 4, ...typography.caption },
});
