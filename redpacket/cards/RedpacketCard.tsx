import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import closed from '@/assets/redpacket/closed.svg';
import opened from '@/assets/redpacket/opened.svg';
import type { CardKind, CardProps } from '@/chat/kinds/cards/cardKind';
import { redpacketQuery } from '@/foundation/api/redpackets';
import { useTexts } from '@/foundation/i18n/texts';
import { useAuth } from '@/foundation/session/AuthProvider';
import { v9LightColors } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { openRedpacket } from '../opening/openedRedpacket';
import { coverTextOf } from '../rules/coverText';
import { idsOf } from '../rules/people';
import { readRedpacketCard, type RedpacketCardPayload } from './cardPayloads';
import { cardState } from './cardState';

/** A red packet is red in both themes. */
function RedpacketCard({ card, message, onLongPress }: CardProps<RedpacketCardPayload>) {
  const { redpacketId, coverText, targetUserNickname } = card;
  const t = useTexts();
  const navigation = useNavigation();
  const { auth } = useAuth();
  const { data: packet } = useQuery(redpacketQuery(redpacketId));
  const { line, isDimmed, opens } = cardState(packet, idsOf(auth), t);
  const press = () => {
    if (opens === 'details') return navigation.navigate('RedpacketDetail', { redpacketId });
    if (opens === 'envelope') return openRedpacket({ card, senderName: message.nick });
    const text1 = t('assets.redpacket.exclusiveToastBlocked', { name: targetUserNickname });
    showToast({ type: 'info', text1 });
  };
  return (
    <Tappable
      onPress={press}
      onLongPress={onLongPress}
      style={[styles.card, isDimmed && styles.dimmed]}
    >
      <View style={styles.body}>
        <Image aria-hidden source={isDimmed ? opened : closed} style={styles.picture} />
        <View style={styles.texts}>
          <Text numberOfLines={2} style={styles.cover}>
            {coverTextOf(coverText, t)}
          </Text>
          <Text numberOfLines={1} style={styles.line}>
            {line}
          </Text>
        </View>
      </View>
      <Text style={styles.name}>{t('assets.redpacket.cardName')}</Text>
    </Tappable>
  );
}

export const redpacketCard: CardKind<RedpacketCardPayload> = {
  read: readRedpacketCard,
  placement: 'bare',
  Element: RedpacketCard,
  preview: (card, t) => `${t('preview.redpacket')} ${coverTextOf(card.coverText, t)}`,
  // It can't be copied, forwarded or taken back: the money lies in it.
  actions: () => ['quote', 'delete'],
};

const white = v9LightColors.bgCard;
const styles = StyleSheet.create({
  card: { width: 240, borderRadius: 14, overflow: 'hidden', backgroundColor: v9LightColors.danger },
  dimmed: { opacity: 0.62 },
  body: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  picture: { width: 36, height: 45 },
  texts: { flex: 1, gap: 2 },
  cover: { color: white, fontSize: 16, lineHeight: 21, fontWeight: '600' },
  line: { color: white, fontSize: 13, lineHeight: 18 },
  name: {
    paddingHorizontal: 14,
    paddingVertical: 6,
    color: v9LightColors.dangerText,
    backgroundColor: v9LightColors.redpacketBg,
    fontSize: 12,
    lineHeight: 16,
  },
});
