import { zeroAddress } from 'viem';
import type { Account } from '@/local/accounts/accounts';
import { contracts } from '@/local/chain/contracts';
import { faucet } from '@/local/chain/localChain';
import type { LocalContext } from '@/local/service';

/** The friend at the other end of a payment, and what the payment was for. */
export interface Counterpart {
  /** A friend's id in the chats; of strangers nobody learns whose wallet it is. */
  otherUserId?: string;
  purpose?: 'redpacket' | 'redpacketRefund' | 'gift';
}

interface OwnPayment {
  txHash: string;
  /** The wallet at the other end. */
  address: string;
  isIn: boolean;
  token: string;
}

const OWN_TOKENS = Object.values(contracts).map((token) => token.toLowerCase());

/** Gifts are coins from the faucet and newly minted tokens of our own; other contracts mint theirs, too. */
const isGift = ({ isIn, address, token }: OwnPayment) =>
  isIn &&
  (address.toLowerCase() === faucet.address.toLowerCase() ||
    (address === zeroAddress && OWN_TOKENS.includes(token.toLowerCase())));

/** Finds the friend, red packet or gift behind a payment; strangers stay unnamed. */
export const createCounterparts =
  ({ store, gate, accounts, im }: Pick<LocalContext, 'store' | 'gate' | 'accounts' | 'im'>) =>
  ({ imUserId }: Account, payment: OwnPayment): Counterpart => {
    const hash = payment.txHash.toLowerCase();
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
    if (isGift(payment)) return { purpose: 'gift' };
    const other = accounts.byId(gate.wallets.ownerOf(payment.address) ?? 0);
    const isFriend = other && im.people.areFriends(imUserId, other.imUserId);
    return isFriend ? { otherUserId: other.imUserId } : {};
  };
