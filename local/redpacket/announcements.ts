import type { LocalContext } from '@/local/service';
import { inUnits } from '@/local/wallet/units';
import type { Redpacket } from './records';

type FailReason = 'on_chain_reverted' | 'validation_failed' | 'confirm_timeout';

/** The cards and tips about red packets in chats. */
export function createAnnouncements({ im, accounts }: Pick<LocalContext, 'im' | 'accounts'>) {
  const nameOf = (account: number) => accounts.byId(account)?.name ?? '';
  const imIdOf = (account: number) => accounts.byId(account)?.imUserId ?? '';

  const write = (packet: Redpacket, by: number, card: Record<string, unknown>, ID?: string) => {
    const writing = { from: imIdOf(by), ID };
    if (packet.chatType === 'group') return im.sendCustom({ group: packet.chatId }, card, writing);
    const user = by === packet.creator ? packet.chatId : imIdOf(packet.creator);
    im.sendCustom({ user }, card, writing);
  };
  /** Throws where the giver can't write any more: they may have left the group or been blocked while they paid. */
  const requireCanWrite = ({ chatType, chatId, creator }: Redpacket) =>
    im.requireCanWrite(
      imIdOf(creator),
      chatType === 'group' ? { group: chatId } : { user: chatId },
    );
  const tipOf = (packet: Redpacket, tipType: string, more: object) => ({
    elemType: 'redpacket_tip',
    tipType,
    redpacketId: packet.id,
    type: packet.type,
    // The app takes a claim with the sender's name for one of an exclusive red packet.
    ...(packet.type === 'exclusive' && { senderNickname: nameOf(packet.creator) }),
    ...more,
  });

  return {
    card(packet: Redpacket) {
      requireCanWrite(packet);
      const card = {
        elemType: 'redpacket',
        redpacketId: packet.id,
        coverText: packet.coverText,
        status: 'funded',
        type: packet.type,
        chainId: String(packet.chain),
        symbol: packet.symbol,
        ...(packet.target !== null && {
          targetUserId: String(packet.target),
          targetUserNickname: packet.targetNickname ?? nameOf(packet.target),
        }),
      };
      // Has the same id as the card that the giver's phone has shown since the payment.
      write(packet, packet.creator, card, packet.id);
    },
    claimed: (packet: Redpacket, claimer: number) =>
      write(
        packet,
        claimer,
        tipOf(packet, 'claim', {
          claimerNickname: nameOf(claimer),
          claimerUserId: imIdOf(claimer),
        }),
      ),
    failed(packet: Redpacket, failReason: FailReason) {
      const tip = tipOf(packet, 'fund_failed', { failReason });
      try {
        requireCanWrite(packet);
      } catch {
        // The giver can't write to this chat any more, but has to know: the tip goes to them alone.
        return im.sendCustom({ user: imIdOf(packet.creator) }, tip);
      }
      write(packet, packet.creator, tip);
    },
    settled(packet: Redpacket, claimed: { count: number; amount: bigint }) {
      const refund = BigInt(packet.refund ?? 0);
      const [given, back] = [claimed.amount, refund].map((units) =>
        inUnits(units, packet.decimals),
      );
      const card = {
        businessID: 'vorna_redpacket_settlement',
        version: 1,
        redpacketId: packet.id,
        status: refund > 0n ? 'refunded' : 'completed',
        count: packet.count,
        claimedCount: claimed.count,
        totalAmount: inUnits(packet.total, packet.decimals),
        claimedAmount: given,
        refundAmount: back,
        symbol: packet.symbol,
        title: '红包结算通知',
        summary: '',
      };
      im.sendCustom({ user: imIdOf(packet.creator) }, card);
    },
  };
}
