import { cardRecordOf } from '@/chat/kinds/cards/cardKind';
import { withEveryChat } from '@/chat/session/imSession';
import { queryClient } from '@/foundation/query/queryClient';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { EVENT } from '@/platform/im/constants';
import type { IMChatEvents } from '@/platform/im/service/chat.types';
import { readWalletReceipt } from './walletReceipt';

/** Money that has come in shows in the wallet at once, also while it is open. Gives the way to end it. */
export function followReceipts(): () => void {
  const hear = ({ data }: IMChatEvents[typeof EVENT.MESSAGE_RECEIVED]) => {
    const isPaid = data.some(
      (message) => isSystemImAccount(message.from) && readWalletReceipt(cardRecordOf(message)),
    );
    if (isPaid) void queryClient.invalidateQueries({ queryKey: ['wallet'] });
  };
  return withEveryChat((chat) => {
    chat.on(EVENT.MESSAGE_RECEIVED, hear);
    return () => chat.off(EVENT.MESSAGE_RECEIVED, hear);
  });
}
