import { registerComposerTool } from '@/chat/composer/panels/tools';
import { provideCard } from '@/chat/kinds/cards/cardTable';
import { redpacketCard } from '@/redpacket/cards/RedpacketCard';
import { redpacketSettlement } from '@/redpacket/cards/RedpacketSettlementCard';
import { followRedpacketNews } from '@/redpacket/cards/redpacketNews';
import { redpacketTip } from '@/redpacket/cards/redpacketTip';
import { redpacketTool } from '@/redpacket/sending/redpacketTool';
import { walletReceipt } from '@/wallet/receipt/WalletReceiptCard';
import { onTransferSent } from '@/wallet/core/transfer/reportTransfer';
import { sendTransferChatMessage } from '@/wallet/transferCard/sendTransferCard';
import { transferCard } from '@/wallet/transferCard/TransferMessageCard';
import { transferTool } from '@/wallet/transferCard/transferTool';

/** The rooms above the chat bring the cards that chats carry of them, and what else can be sent. */
export function provideChatCards(): void {
  provideCard('walletReceipt', walletReceipt);
  provideCard('redpacket', redpacketCard);
  provideCard('redpacketTip', redpacketTip);
  provideCard('redpacketSettlement', redpacketSettlement);
  provideCard('transfer', transferCard);
  onTransferSent(sendTransferChatMessage);
  followRedpacketNews();
  registerComposerTool(redpacketTool);
  registerComposerTool(transferTool);
}
