import type { LegendListRef } from '@legendapp/list/react-native';
import { useState, type RefObject } from 'react';
import { readChatStoreMessageList } from '@/chat/history/paging';
import { TUIChatService } from '@/platform/im/engine';
import type { MessageModel } from '@/platform/im/models';
import type { MessageListController } from './listController';
import { findFirstNew, newMessages, type NewMessages } from './newMessages';
import { getMessageRenderKey } from './presentation';

/** Reads the history up to the first new message, and gives its row. */
async function readFirstNew(arrived: NewMessages): Promise<string | undefined> {
  const { conversationID, count, lastSequence } = arrived;
  try {
    await TUIChatService.locate({ conversationID, ID: '', sequence: lastSequence - count + 1 });
  } catch (error) {
    console.warn('[chat] first new message not reached', error);
  }
  const first = findFirstNew(readChatStoreMessageList(), arrived);
  return first && getMessageRenderKey(first);
}

interface Opened {
  conversationID: string;
  control: MessageListController<MessageModel>;
  list: RefObject<LegendListRef | null>;
  messages: readonly MessageModel[];
  isRevealed: boolean;
  jump(key: string): Promise<void>;
}

/** Where somebody left off who comes back to more than a screen of new messages. */
export function useFirstNew({ conversationID, control, list, messages, isRevealed, jump }: Opened) {
  const [arrived] = useState(() => {
    const noted = newMessages.get();
    return noted?.conversationID === conversationID ? noted : undefined;
  });
  const [isSeen, setSeen] = useState(!arrived);
  const [isBusy, setBusy] = useState(false);
  const first = arrived && findFirstNew(messages, arrived);

  const look = () => {
    if (isSeen || !first || !control.drawn.get().isRevealed) return;
    const state = list.current?.getState();
    const at = state?.indexByKey(getMessageRenderKey(first));
    if (state && at !== undefined && state.start <= at) setSeen(true);
  };
  const go = async () => {
    if (!arrived) return;
    setBusy(true);
    const isThere = await control.locate(() => readFirstNew(arrived), jump);
    setBusy(false);
    if (isThere) setSeen(true);
  };
  return {
    firstNewID: first?.ID,
    /** So many lie above what is on the screen. */
    unseen: isRevealed && !isSeen && arrived ? arrived.count : 0,
    isBusy,
    /** After each scroll, and when the list has found its place. */
    look,
    go,
  };
}
