import type { LocalContext } from '@/local/service';
import { inUnits } from '@/local/wallet/units';
import type { Redpacket } from './records';

type FailReason = 'on_chain_reverted' | 'validation_failed' | 'confirm_timeout';

/** What chats learn of red packets. */
export function createAnnouncements({ im, accounts }: Pick<LocalContext, 'im' | 'accounts'>) {
  const nameOf = (account: number) => accounts.byId(account)?.name ?? '';
  const imIdOf = (account: number) => accounts.byId(account)?.imUserId ?? '';

  const write = (packet: Redpacket, by: number, card: Record<string, unknown>, ID?: string) => {
    const writing = { from: imIdOf(by), ID };
    if (packet.chatType === 'group') return im.sendCustom({ group: packet.chatId }, card, writing);
    const user = by === packet.creator ? packet.chatId : imIdOf(packet.creator);
    im.sendCustom({ user }, card, writing);
  };
  /** Paying takes a while: by then its giver may have left the group, or be blocked. */
  const requireWay = ({ chatType, chatId, creator }: Redpacket) =>
    im.requireWay(imIdOf(creator), chatType === 'group' ? { group: chatId } : { user: chatId });
  const tipOf = (packet: Redpacket, tipType: string, more: object) => ({
    elemType: 'redpacket_tip',
    tipType,
    redpacketId: packet.id,
    type: packet.type,
    // Readers take a claim with its sender's name for one of an exclusive red packet.
    ...(packet.type === 'exclusive' && { senderNickname: nameOf(packet.creator) }),
    ...more,
  });

  return {
    card(packet: Redpacket) {
      requireWay(packet);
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
      // Its giver's phone shows it since the payment, under the same id.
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
        requireWay(packet);
      } catch {
        // Its chat is closed to its giver by now, who has to know all the same.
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
