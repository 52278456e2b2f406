/**
 * A change of the wallet's app or window. After "returned" the user may go there again; a "closed" window can't answer
 * any more.
 */
export type WalletWindowChange = 'left' | 'returned' | 'closed';
