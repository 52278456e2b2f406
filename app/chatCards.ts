import { provideCard } from '@/chat/kinds/cards/cardTable';
import { walletReceipt } from '@/wallet/receipt/WalletReceiptCard';

/** The rooms above the chat bring the cards that chats carry of them. */
export function provideChatCards(): void {
  provideCard('walletReceipt', walletReceipt);
}
