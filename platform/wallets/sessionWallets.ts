import type { FindSessionWallets } from './sessionWallets.types';

/** Sessions with wallets on a phone need a public relay; this build names none. */
export const findSessionWallets: FindSessionWallets = async () => [];
