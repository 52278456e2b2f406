import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import closed from '@/assets/redpacket/closed.svg';
import opened from '@/assets/redpacket/opened.svg';
import type { CardKind, CardProps, CustomMessage } from '@/chat/kinds/cards/cardKind';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { Tappable } from '@/foundation/ui/Tappable';
import { WhenSlow } from '@/foundation/ui/page/EmptyState';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TYPES } from '@/platform/im/constants';
import { peerOf } from '@/platform/im/conversationIds';
import { claimersQuery } from '@/redpacket/details/claimers';
import { openRedpacket } from '@/redpacket/opening/openedRedpacket';
import { resolveRedpacketCoverText } from '@/redpacket/rules/resolveRedpacketCoverText';
import { completeRedpacket } from '@/redpacket/rules/completeRedpacket';
import { useRedpacketColors } from '@/redpacket/rules/redpacketColors';
import { useRedpacketIdentity } from '@/redpacket/rules/useRedpacketIdentity';
import { wakeConversationScanner } from '@/redpacket/scanner/syncTasks';
import { parseRedpacketCardPayload, type RedpacketCardPayload } from './cardPayloads';
import { redpacketCardQuery } from './cardQuery';
import {
  resolveRedpacketCardUi,
  forbiddenCardUi,
  type RedpacketCardUiInput,
} from './redpacketCardUi';
import { isSecondCard } from './isSecondCard';
import { startRedpacketSettlementWatch } from './redpacketSettlementWatch';

/** Who gave the red packet, by the word of the chat. Vorna's own account posts cards for others. */
const giverOf = ({ nameCard, nick, from }: CustomMessage) =>
  isSystemImAccount(from)
    ? { creatorId: '', creatorNickname: '' }
    : { creatorId: from, creatorNickname: nameCard || nick || from };

const groupOf = ({ conversationType, conversationID }: CustomMessage) =>
  conversationType === TYPES.CONV_GROUP ? peerOf(conversationID) : undefined;

/** The facts in the message itself, until the service has sent the present state. */
const factsOf = (card: RedpacketCardPayload, message: CustomMessage): RedpacketCardUiInput => ({
  ...card,
  chatType: groupOf(message) ? 'group' : 'c2c',
  ...giverOf(message),
  refundAmount: '',
  claims: [],
});

/** The name of the only person who may open it, for cards that carry just their id. */
function useRecipientName(
  { type, targetUserId, targetUserNickname }: RedpacketCardUiInput,
  groupId: string | undefined,
): string {
  const isUnnamed = type === 'exclusive' && targetUserId !== '' && !targetUserNickname;
  const { data: people } = useQuery({
    ...claimersQuery([targetUserId], groupId),
    enabled: isUnnamed,
  });
  return targetUserNickname || (people?.get(targetUserId)?.name ?? '');
}

/** The red packet as the service has it, and in what its message says more. */
function useCardFacts(card: RedpacketCardPayload, message: CustomMessage) {
  const { redpacketId } = card;
  const { conversationID } = message;
  const { data: packet, isLoading } = useQuery(redpacketCardQuery(redpacketId));
  const isArriving = packet?.claims[0]?.status === 'pending';
  useEffect(() => {
    if (isArriving) void startRedpacketSettlementWatch(redpacketId);
  }, [isArriving, redpacketId]);
  // The device's own card, until the service posts its one. In a forwarded history, no message has a sequence.
  const isAwaited = message.sequence === undefined && message.ID === redpacketId;
  // The service knows nothing of a payment that it has refused.
  const told = card.status === 'failed' ? undefined : packet;
  const isSyncing = isAwaited && told?.status === 'funded';
  useEffect(() => {
    if (isSyncing) wakeConversationScanner(conversationID, 'lifecycle');
  }, [isSyncing, conversationID]);
  const sent = factsOf(card, message);
  const facts = told ? completeRedpacket(told, sent) : sent;
  const targetUserNickname = useRecipientName(facts, groupOf(message));
  return {
    facts: { ...facts, status: isSyncing ? 'syncing' : facts.status, targetUserNickname },
    /** Its state may have changed since it was posted. */
    isUnknown: isLoading && !isAwaited,
    /** The card was forwarded to a chat whose members may not open the red packet. */
    isForOthers: packet === null && card.status === 'funded',
  };
}

function RedpacketChatMessageCard({ card, message, onLongPress }: CardProps<RedpacketCardPayload>) {
  const { redpacketId } = card;
  const t = useTexts();
  const { theme } = useAppTheme();
  const colours = useRedpacketColors();
  const navigation = useNavigation();
  const { facts, isUnknown, isForOthers } = useCardFacts(card, message);
  const ids = useRedpacketIdentity({ ...facts, redpacketId }, message.from);
  const { statusLine, isDimmed, opens, toastMessage } = isForOthers
    ? forbiddenCardUi(t)
    : resolveRedpacketCardUi(facts, ids, t);
  const isOpened = facts.status === 'completed' || facts.claims.length > 0;
  const { targetUserNickname } = facts;
  const pressCard = () => {
    const groupId = groupOf(message);
    const { creatorId: senderId, creatorNickname: senderName } = giverOf(message);
    if (toastMessage) showToast({ type: 'info', text1: toastMessage });
    else if (opens === 'details') {
      navigation.navigate('RedpacketDetail', { redpacketId, groupId, senderId });
    } else if (opens) {
      openRedpacket({
        card: { ...card, targetUserNickname },
        groupId,
        senderId,
        senderName,
        senderAvatar: message.avatar,
      });
    }
  };
  const cover = resolveRedpacketCoverText(card.coverText, t);
  const target = targetUserNickname || t('assets.redpacket.exclusiveSomebody');
  return (
    <View style={styles.whole}>
      <Tappable
        aria-label={isUnknown ? cover : `${cover}, ${statusLine}`}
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
            {isUnknown ? (
              <View style={styles.unknown}>
                <WhenSlow>
                  <ActivityIndicator size={LINE_HEIGHT} color={colours.textSub} />
                </WhenSlow>
              </View>
            ) : (
              <Text numberOfLines={3} style={[styles.line, { color: colours.textSub }]}>
                {statusLine}
              </Text>
            )}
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
  placement: (card, message) => (isSecondCard(card, message) ? 'hidden' : 'bare'),
  Element: RedpacketChatMessageCard,
  preview: (card, t) => `${t('preview.redpacket')} ${resolveRedpacketCoverText(card.coverText, t)}`,
  // The card can't be copied or forwarded, nor recalled by its giver, since the red packet holds money. Those who look
  // after a group may take the giver's words away.
  actions(_card, { sequence, flow }) {
    if (sequence === undefined) return ['delete'];
    return flow === 'in' ? ['quote', 'recall', 'delete'] : ['quote', 'delete'];
  },
};

const LINE_HEIGHT = typography.caption.lineHeight;

const styles = StyleSheet.create({
  whole: { width: 232, maxWidth: '100%' },
  card: { borderRadius: 16, overflow: 'hidden' },
  body: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  dimmed: { opacity: 0.5 },
  picture: { width: 36, height: 45 },
  texts: { flex: 1, gap: 2 },
  cover: { ...typography.large, fontWeight: '600' },
  line: { ...typography.caption },
  // As high as a line, so that the chat doesn't move once the state is known.
  unknown: { height: LINE_HEIGHT, alignItems: 'flex-start' },
  foot: {
    paddingHorizontal: 14,
    paddingVertical: 6,
    ...typography.tiny,
  },
  caption: { marginTop: 4, ...typography.caption },
});
