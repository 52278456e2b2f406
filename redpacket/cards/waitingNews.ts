import { cardRecordOf } from '@/platform/im/customPayload';
import { myId } from '@/foundation/session/perAccount';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { TYPES } from '@/platform/im/constants';
import type { IMMessage } from '@/platform/im/models/messages';
import { parseRedpacketCardPayload, parseRedpacketTipPayload } from './cardPayloads';

/** What messages say of red packets that wait for their card. */
export interface WaitingNews<M> {
  /** The cards that the service has posted, by their red packets. */
  posted: ReadonlyMap<string, M>;
  /** Red packets whose payment the chain has refused. */
  failed: ReadonlySet<string>;
}

/** Whether a tip about a payment means the user's own: the service writes it in the giver's name, or in Vorna's. */
export const isAboutMyPayment = ({ from }: Pick<IMMessage, 'from'>): boolean =>
  from === myId() || isSystemImAccount(from);

/** Services give their cards any ids: only the red packet in a card tells whose it is. */
export function findWaitingNews<M extends IMMessage>(
  messages: readonly M[],
  isWaiting: (redpacketId: string) => boolean,
): WaitingNews<M> {
  const posted = new Map<string, M>();
  const failed = new Set<string>();
  for (const message of messages) {
    // Without a sequence it is the device's own.
    if (message.type !== TYPES.MSG_CUSTOM || message.sequence === undefined) continue;
    const record = cardRecordOf(message);
    const card = parseRedpacketCardPayload(record);
    if (card && isWaiting(card.redpacketId)) posted.set(card.redpacketId, message);
    const tip = card ? null : parseRedpacketTipPayload(record);
    // After a timeout the chain may still take the payment.
    const isFinal = tip?.tipType === 'fund_failed' && tip.failReason !== 'confirm_timeout';
    // Anybody else's word might make the user pay twice.
    if (tip && isFinal && isAboutMyPayment(message) && isWaiting(tip.redpacketId)) {
      failed.add(tip.redpacketId);
    }
  }
  return { posted, failed };
}
