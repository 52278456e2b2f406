import type { Account } from '@/local/accounts/accounts';
import type { LocalContext } from '@/local/service';

/** What people would call the other end of a payment, and the payment itself. */
export interface Counterpart {
  /** A friend's id in the chats; of strangers nobody learns whose wallet it is. */
  otherUserId?: string;
  purpose?: 'redpacket' | 'redpacketRefund';
}

/** Tells who or what stands behind an address, as far as these services may say so. */
export const createCounterparts =
  ({ store, gate, accounts, im }: Pick<LocalContext, 'store' | 'gate' | 'accounts' | 'im'>) =>
  ({ imUserId }: Account, txHash: string, address: string): Counterpart => {
    const hash = txHash.toLowerCase();
    const payout = store.get<{ reference: string }>(
      'SELECT reference FROM redpacket_payouts WHERE hash = ?',
      hash,
    );
    if (payout) {
      const isBack = /^(refund|return) /.test(payout.reference);
      return { purpose: isBack ? 'redpacketRefund' : 'redpacket' };
    }
    if (store.get('SELECT 1 AS found FROM redpackets WHERE fundHash = ?', hash)) {
      return { purpose: 'redpacket' };
    }
    const other = accounts.byId(gate.wallets.ownerOf(address) ?? 0);
    const isFriend = other && im.people.areFriends(imUserId, other.imUserId);
    return isFriend ? { otherUserId: other.imUserId } : {};
  };
