import { cardFinder } from '@/chat/kinds/cards/cardKind';
import type { Room } from '@/chat/room.types';
import { finishBinding } from './core/binding/pendingBinding';
import { takeWalletReturn } from './core/handoff/walletReturns';
import { warn } from './core/payments/payments';
import { resumePayments } from './core/payments/walletAnswers';
import { onTransferSent } from './core/transfer/reportTransfer';
import { takeOverTransfer } from './core/transfer/transfers';
import { followReceipts } from './receipt/followReceipts';
import { walletReceipt } from './receipt/WalletReceiptCard';
import { walletScreens } from './screens/screens';
import { sendTransferChatMessage } from './transferCard/sendTransferCard';
import { transferCard } from './transferCard/TransferMessageCard';
import { transferTool } from './transferCard/transferTool';

export const wallet: Room = {
  screens: walletScreens,
  cards: { walletReceipt: cardFinder(walletReceipt), transfer: cardFinder(transferCard) },
  tools: [transferTool],
  links: [takeWalletReturn],
  whileSignedIn: [
    followReceipts,
    () => onTransferSent(sendTransferChatMessage),
    () => void takeOverTransfer().catch(warn('taking a transfer over')),
    resumePayments,
    () => void finishBinding(),
  ],
  atSignOut: {
    okxWallet: async () => (await import('./core/signing/okxAddress')).forgetOkxConnectedAddress,
    walletConnect: async () => (await import('./core/walletSession')).disconnectWallet,
    walletPreferences: async () => {
      const { forgetPreferencesOf } = await import('./core/signing/signingPreferences');
      const { forgetTokenRows } = await import('./core/assets/tokenRows');
      return async (session) => {
        await forgetPreferencesOf(session);
        await forgetTokenRows(session);
      };
    },
  },
};
