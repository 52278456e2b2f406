/**
 * What happens to the place where the user deals with a wallet. Whoever has "returned" from an app may go there
 * again; a window that is "closed" can say nothing more.
 */
export type WalletWindowChange = 'left' | 'returned' | 'closed';
