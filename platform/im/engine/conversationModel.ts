/*
 * Turns plain conversation records into objects that screens can ask for names, lines and actions,
 * and holds the rules for their order and for what counts as muted. The methods sit on one shared
 * prototype and read the record through "this"; the actions are handed in by the engine, which
 * leads them to its conversation service. The name and the message abstract are set when a model
 * is built, so a new language needs a new model, while the last line and the mentions are worded
 * on each call.
 */
import { TYPES } from '@/platform/im/constants';
import { hideMethods } from './messageModel';
import { lastMessageLine, messageAbstract, shownNick, type Translate } from './messageText';
import type {
  Conversation,
  ConversationMethods,
  ChatConversation,
} from '@/platform/im/models/conversations';
import { peerOf } from '@/platform/im/conversationIds';

export interface ConversationModelActions {
  pin(conversation: Conversation): Promise<unknown>;
  mute(conversation: Conversation): Promise<unknown>;
  remove(conversation: Conversation): Promise<unknown>;
}

const QUIET: readonly string[] = [TYPES.MSG_REMIND_ACPT_NOT_NOTE, TYPES.MSG_REMIND_DISCARD];

/** Other clients know more ways to be reminded than ours, such as of mentions only: those don't count as muted. */
export const isQuiet = (remindType: string): boolean => QUIET.includes(remindType);

/** Whether no message of a conversation sounds or notifies; some services tell it without a remind type. */
export const isSilent = ({
  messageRemindType,
  isMuted,
}: Pick<Conversation, 'messageRemindType' | 'isMuted'>): boolean =>
  messageRemindType ? isQuiet(messageRemindType) : isMuted;

/** Whether only messages that mention me sound and notify. */
export const isForMentions = (remindType: string): boolean =>
  remindType === 'AcceptNotNotifyExceptAt';

/** Pinned ones first, then the one with the newest message. */
export function compareConversations(a: Conversation, b: Conversation): number {
  if (a.isPinned !== b.isPinned) return a.isPinned ? -1 : 1;
  // A conversation without a last message counts as time 0, and so falls behind those with
  // messages that are pinned or unpinned like it.
  const difference = (b.lastMessage?.lastTime ?? 0) - (a.lastMessage?.lastTime ?? 0);
  if (difference !== 0) return difference;
  // Equal times fall back to the ids, so the order doesn't depend on how the list came in.
  return a.conversationID < b.conversationID ? -1 : 1;
}

export function createConversationModels(
  actions: ConversationModelActions,
  getMyUserID: () => string,
  t: Translate,
): (conversation: Conversation) => ChatConversation {
  const models = new WeakSet<object>();

  const methods: Omit<ConversationMethods, 'showName'> & ThisType<ChatConversation> = {
    getShowName() {
      return shownNick(this.showName, t);
    },
    getAvatar() {
      return this.groupProfile?.avatar ?? this.userProfile?.avatar ?? '';
    },
    getLastMessage() {
      if (this.draftText) return this.draftText;
      if (!this.lastMessage) return '';
      return lastMessageLine(this.lastMessage, this.type === TYPES.CONV_GROUP, getMyUserID(), t);
    },
    getGroupAtInfo() {
      if (this.groupAtInfoList.length === 0) return '';
      // One mention of me outweighs any number of mentions of everybody.
      const mentionsMe = this.groupAtInfoList.some((mention) => !mention.isAtAll);
      return `[${t(mentionsMe ? 'Conversation.MENTION_ME' : 'Conversation.MENTION_ALL')}]`;
    },
    async pinConversation() {
      await actions.pin(this);
    },
    async muteConversation() {
      await actions.mute(this);
    },
    async deleteConversation() {
      await actions.remove(this);
    },
  };

  hideMethods(methods);
  return (conversation) => {
    // A finished model comes back as it is. To have one worded anew, pass a copy such as {
    // ...conversation }, which isn't in the set.
    if (models.has(conversation)) return conversation as ChatConversation;
    const { groupProfile, userProfile, remark, conversationID, lastMessage } = conversation;
    // The record itself stays unchanged. A group with an empty name falls back to
    // peerOf(conversationID), without a look at the remark.
    const model = Object.assign(Object.create(methods) as ChatConversation, conversation, {
      showName:
        (groupProfile ? groupProfile.name : remark || userProfile?.nick) || peerOf(conversationID),
      lastMessage: lastMessage && {
        ...lastMessage,
        messageForShow: messageAbstract(lastMessage, t, getMyUserID()),
      },
    });
    models.add(model);
    return model;
  };
}
