/*
 * Marks the cached wallet queries as stale when a chat message from a system account carries a
 * received-payment card. The parsed card serves only as a test here, and its contents are dropped.
 */
import { cardRecordOf } from '@/platform/im/customPayload';
import { listenToChat } from '@/foundation/chat/chatClient';
import { queryClient } from '@/foundation/query/queryClient';
import { isSystemImAccount } from '@/foundation/ui/people/systemAccount';
import { EVENT } from '@/platform/im/constants';
import { parseWalletReceiveMessagePayload } from './walletReceipt';
import { walletKey } from '@/foundation/api/wallet/walletCalls';

/** Refreshes the wallet when a message tells of received money. Returns a function that stops it. */
export const followReceipts = (): (() => void) =>
  listenToChat({
    [EVENT.MESSAGE_RECEIVED]({ data }) {
      // The sender is checked before the card is parsed, and the search ends at the first match,
      // so a batch with several notices causes one refresh.
      const isPaid = data.some(
        (message) =>
          isSystemImAccount(message.from) &&
          parseWalletReceiveMessagePayload(cardRecordOf(message)),
      );
      if (isPaid) void queryClient.invalidateQueries({ queryKey: walletKey });
    },
  });
