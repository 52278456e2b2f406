import { relayWallets, resumeRelaySession } from './relayWallets';
import type { FindSessionWallets } from './sessionWallets.types';

export const findSessionWallets: FindSessionWallets = async (settings) => relayWallets(settings);

export const resumeSession = resumeRelaySession;
