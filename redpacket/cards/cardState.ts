import type { Redpacket } from '@/foundation/api/redpackets';
import type { Translate } from '@/foundation/i18n/texts';
import { readableAmount } from '../rules/amounts';
import { claimOf, isAmong, roleIn } from '../rules/people';

/** As much of a red packet as its card needs. */
export type CardFacts = Pick<
  Redpacket,
  | 'status'
  | 'type'
  | 'symbol'
  | 'chatType'
  | 'creatorId'
  | 'creatorNickname'
  | 'targetUserId'
  | 'targetUserNickname'
  | 'refundAmount'
  | 'claims'
>;

interface CardState {
  line: string;
  /** Nothing is left in it for me. */
  isDimmed?: boolean;
  /** What a tap leads to; nothing while there is nothing to see. */
  opens?: 'envelope' | 'details';
  /** What a tap says instead. */
  says?: string;
}

export function notForMe(t: Translate): CardState {
  const line = t('assets.redpacket.errorForbidden');
  return { line, isDimmed: true, says: line };
}

/** What a card in a chat says and does for whoever looks at it; the first case that fits. */
export function cardState(facts: CardFacts, ids: readonly string[], t: Translate): CardState {
  const { status, chatType, type, symbol, refundAmount } = facts;
  if (status === 'created') return { line: t('assets.redpacket.cardConfirming') };
  if (status === 'failed') return { line: t('assets.redpacket.tipFundFailed'), isDimmed: true };

  const over = (line: string): CardState => ({ line, isDimmed: true, opens: 'details' });
  const claim = claimOf(facts, ids)?.status;
  if (claim === 'pending') return over(t('assets.redpacket.cardClaimPending'));
  if (claim === 'success') return over(t('assets.redpacket.claimed'));
  if (type === 'exclusive') return exclusiveState(facts, ids, t);

  const isMine = isAmong(ids, facts.creatorId);
  if (status === 'expired' || status === 'refunded') {
    const refund = status === 'refunded' && isMine && Number(refundAmount) > 0;
    const line = refund
      ? t('assets.redpacket.cardSenderExpired', { refund: readableAmount(refundAmount), symbol })
      : t('assets.redpacket.cardExpired');
    if (isMine || chatType === 'group') return { line, isDimmed: true, opens: 'envelope' };
    return { line, isDimmed: true, says: t('assets.redpacket.cardC2cExpiredToast') };
  }
  const isGiven = isMine && chatType !== 'group';
  if (status === 'completed') {
    const text = isGiven ? 'cardC2cCompletedSender' : 'cardBystanderEmpty';
    return over(t(`assets.redpacket.${text}`));
  }
  const text = isGiven ? 'cardSubtitleView' : 'cardTapToClaim';
  return { line: t(`assets.redpacket.${text}`), opens: 'envelope' };
}

/** One that only a certain member of the group may open. */
function exclusiveState(facts: CardFacts, ids: readonly string[], t: Translate): CardState {
  const { status, creatorNickname: sender } = facts;
  const name = facts.targetUserNickname || t('assets.redpacket.exclusiveSomebody');
  const role = roleIn(facts, ids);
  const isExpired = status === 'expired' || status === 'refunded';
  if (isExpired || status === 'completed') {
    const lines = {
      sender: isExpired
        ? t('assets.redpacket.exclusiveSenderExpiredNamed', { name })
        : t('assets.redpacket.exclusiveSenderClaimedNamed', { name }),
      recipient: t('assets.redpacket.exclusiveRecipientExpired'),
      other: isExpired
        ? t('assets.redpacket.exclusiveOtherExpired', { sender })
        : t('assets.redpacket.exclusiveOtherClaimedNamed', { name, sender }),
    };
    return { line: lines[role], isDimmed: true, opens: isExpired ? 'envelope' : 'details' };
  }
  if (role !== 'other') {
    const text = role === 'sender' ? 'cardSubtitleView' : 'cardTapToClaim';
    return { line: t(`assets.redpacket.${text}`), opens: 'envelope' };
  }
  return {
    line: t('assets.redpacket.exclusiveBystanderHint', { name }),
    isDimmed: true,
    says: t('assets.redpacket.exclusiveToastBlocked', { name }),
  };
}
