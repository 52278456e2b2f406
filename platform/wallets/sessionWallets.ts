import { hasRelay, relayWallets, resumeRelaySession } from './relayWallets';
import type { FindSessionWallets } from './sessionWallets.types';

/** Whether this build can reach wallets that have no page of ours. */
export const hasSessionWallets = hasRelay;

export const findSessionWallets: FindSessionWallets = async (settings) => relayWallets(settings);

export const resumeSession = resumeRelaySession;
