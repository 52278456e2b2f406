import type { Redpacket } from '@/foundation/api/redpackets';
import type { Translate } from '@/foundation/i18n/texts';
import { readableAmount } from '../rules/amounts';
import { claimOf, roleIn } from '../rules/people';

interface CardState {
  line: string;
  /** Nothing is left in it for me. */
  isDimmed: boolean;
  opens: 'envelope' | 'details' | 'nothing';
}

const envelope = (line: string): CardState => ({ line, isDimmed: false, opens: 'envelope' });
const over = (line: string): CardState => ({ line, isDimmed: true, opens: 'details' });

/** What a card in a chat says and does for whoever looks at it; the first case that fits. */
export function cardState(
  packet: Redpacket | undefined,
  ids: readonly string[],
  t: Translate,
): CardState {
  if (!packet) return envelope(t('assets.redpacket.cardSubtitleView'));
  const { status, chatType, type, symbol, refundAmount, targetUserNickname: name } = packet;
  const claim = claimOf(packet, ids)?.status;
  const role = roleIn(packet, ids);
  if (claim === 'pending') return over(t('assets.redpacket.cardClaimPending'));
  if (claim === 'success') return over(t('assets.redpacket.claimed'));
  if (status === 'expired' || status === 'refunded') {
    const refund = readableAmount(refundAmount);
    const isMine = ids.some((id) => id === packet.creatorId);
    return over(
      isMine && Number(refundAmount) > 0
        ? t('assets.redpacket.cardSenderExpired', { refund, symbol })
        : t('assets.redpacket.cardExpired'),
    );
  }
  if (status === 'completed') {
    const isOpened = role === 'sender' && (chatType === 'c2c' || type === 'exclusive');
    return over(
      t(
        isOpened
          ? 'assets.redpacket.cardC2cCompletedSender'
          : 'assets.redpacket.cardBystanderEmpty',
      ),
    );
  }
  if (role === 'other') {
    const line = t('assets.redpacket.exclusiveBystanderHint', { name });
    return { line, isDimmed: true, opens: 'nothing' };
  }
  return envelope(
    t(role === 'sender' ? 'assets.redpacket.cardSubtitleView' : 'assets.redpacket.cardTapToClaim'),
  );
}
