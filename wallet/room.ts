/*
 * Joins the wallet to the app as one Room: its screens, chat cards, tool and deep links, the work
 * done while someone is signed in, and the clearing at sign-out. The sign-out entries import their
 * modules inside functions, so this file does not load them until such an entry is called.
 */
import { cardFinder } from '@/chat/kinds/cards/cardKind';
import type { Room } from '@/chat/room.types';
import { resumePendingBinding } from './core/binding/pendingBinding';
import { dispatchWalletDeepLink } from './core/handoff/walletDeepLinks';
import { logWalletFailure } from './core/payments/payments';
import { loadEvm } from './core/chain/loadEvm';
import { loadChecks, resumePayments } from './core/payments/walletAnswers';
import { onTransferSent } from './core/transfer/reportTransfer';
import { loadBroadcast, migrateLegacyTransfer } from './core/transfer/pendingTransfers';
import { followReceipts } from './receipt/followReceipts';
import { walletReceipt } from './receipt/WalletReceiveNotificationCard';
import { walletScreens } from './screens/screens';
import { sendTransferChatMessage } from './transferCard/sendTransferChatMessage';
import { transferCard } from './transferCard/TransferMessageCard';
import { transferTool } from './transferCard/transferTool';

/**
 * Under whileSignedIn, followReceipts returns a function that stops it, while the entries written
 * with void start their work without waiting and return nothing.
 */
export const wallet: Room = {
  screens: walletScreens,
  cards: { walletReceipt: cardFinder(walletReceipt), transfer: cardFinder(transferCard) },
  tools: [transferTool],
  links: [dispatchWalletDeepLink],
  // Needed once the wallet has signed, and loaded before, so that a lost network can't stop the payment.
  lateParts: [loadBroadcast, loadChecks, loadEvm],
  whileSignedIn: [
    followReceipts,
    () => onTransferSent(sendTransferChatMessage),
    () => void migrateLegacyTransfer().catch(logWalletFailure('taking a transfer over')),
    resumePayments,
    () => void resumePendingBinding(),
  ],
  atSignOut: {
    // Works in two stages: the outer function loads the modules, and the function it returns does
    // the clearing. A failed import therefore shows before this entry has cleared anything.
    okxWallet: async () => {
      const { forgetOkxConnectedAddress } = await import('./core/signing/okxAddress');
      const { clearOkxConnectAttempt } = await import('./core/handoff/okxConnectReturn');
      return async () => {
        // Awaited in turn, so the connect attempt is cleared only once the address has been
        // forgotten.
        await forgetOkxConnectedAddress();
        await clearOkxConnectAttempt();
      };
    },
    walletConnect: async () => {
      const { cancelWalletConnection, disconnectWallet } = await import('./core/walletSession');
      return async () => {
        // An attempt still under way is cancelled first, and only then is the wallet disconnected.
        cancelWalletConnection();
        await disconnectWallet();
      };
    },
    walletPreferences: async () => {
      const { clearWalletSigningPreferences } = await import('./core/signing/signingPreferences');
      const { forgetTokenRows } = await import('./core/assets/tokenRows');
      // Unlike the two entries above, this one needs the session, and hands it to both steps.
      return async (session) => {
        await clearWalletSigningPreferences(session);
        await forgetTokenRows(session);
      };
    },
  },
};
