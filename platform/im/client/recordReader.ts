import { EVENT } from '@/platform/im/constants';
import type { Conversation } from '@/platform/im/models/conversations';
import type { IMMessage } from '@/platform/im/models/messages';
import type { UserProfile } from '@/platform/im/models/people';
import type { ServiceConversation, ServiceEvent, ServiceMessage } from '@/platform/im/protocol';
import type { EmitChatEvent } from './chatEvents';

interface RecordReaderOptions {
  userID: string;
  emit: EmitChatEvent;
  onOwnProfile(profile: UserProfile): void;
}

/** Converts the events of the service into the app's records, and passes them on to the listeners. */
export function createRecordReader({ userID, emit, onOwnProfile }: RecordReaderOptions) {
  /**
   * The newest message of each conversation that is known here. Clearing or reading a conversation means the messages
   * up to it, however late the service gets the request.
   */
  const newestKnown = new Map<string, number>();
  const know = (conversationID: string, sequence = 0) => {
    if (sequence > (newestKnown.get(conversationID) ?? 0)) {
      newestKnown.set(conversationID, sequence);
    }
  };
  const received = (message: ServiceMessage): IMMessage => {
    know(message.conversationID, message.sequence);
    return Object.assign(message, {
      flow: message.from === userID ? ('out' as const) : ('in' as const),
      status: 'success' as const,
      isDeleted: false,
    });
  };
  // The engine words the previews: it knows the language.
  const listed = ({ lastMessage, ...conversation }: ServiceConversation): Conversation => {
    know(conversation.conversationID, lastMessage?.lastSequence);
    return {
      ...conversation,
      ...(lastMessage && { lastMessage: { ...lastMessage, messageForShow: '' } }),
      draftText: '',
    };
  };

  // After a lost connection the service may send the last messages again.
  const toldUpTo = new Map<string, number>();
  const isNew = ({ conversationID, sequence, isRevoked }: IMMessage) => {
    if (sequence === undefined) return true;
    if (isRevoked || sequence <= (toldUpTo.get(conversationID) ?? 0)) return false;
    toldUpTo.set(conversationID, sequence);
    return true;
  };

  const hear = (events: ServiceEvent[]) => {
    let messages: IMMessage[] = [];
    let conversations = new Map<string, ServiceConversation>();
    /** Passes on all messages and conversations that were collected. */
    const tell = () => {
      const news: IMMessage[] = [];
      const known: IMMessage[] = [];
      for (const one of messages) (one.flow === 'in' && isNew(one) ? news : known).push(one);
      const changed = [...conversations.values()].map(listed);
      messages = [];
      conversations = new Map();
      if (known.length > 0) emit(EVENT.MESSAGE_CHANGED, { data: known });
      if (news.length > 0) emit(EVENT.MESSAGE_RECEIVED, { data: news });
      if (changed.length > 0) emit(EVENT.CONVERSATION_LIST_UPDATED, { data: changed });
    };
    for (const event of events) {
      if (event.type === 'messages') {
        for (const message of event.messages) messages.push(received(message));
      } else if (event.type === 'conversations' && event.removed.length === 0) {
        for (const one of event.changed) conversations.set(one.conversationID, one);
      } else {
        tell();
        tellOther(event);
      }
    }
    tell();
  };

  const tellOther = (event: ServiceEvent) => {
    switch (event.type) {
      case 'conversations':
        if (event.changed.length > 0) {
          emit(EVENT.CONVERSATION_LIST_UPDATED, { data: event.changed.map(listed) });
        }
        return emit(EVENT.CONVERSATION_DELETED, { data: event.removed });
      case 'revoked':
        return emit(EVENT.MESSAGE_REVOKED, { data: event.messages });
      case 'deleted':
        return emit(EVENT.MESSAGE_DELETED, { data: event });
      case 'readByPeer':
        return emit(EVENT.MESSAGE_READ_BY_PEER, { data: event });
      case 'groups':
        return emit(EVENT.GROUP_LIST_UPDATED, { data: event.changed });
      case 'members':
        return emit(EVENT.GROUP_MEMBER_UPDATED, { data: event });
      case 'profile':
        if (event.profile.userID === userID) onOwnProfile(event.profile);
        return emit(EVENT.PROFILE_UPDATED, { data: [event.profile] });
      case 'friends':
        return emit(EVENT.FRIEND_LIST_UPDATED, { data: event.friends });
      case 'friendApplications':
        return emit(EVENT.FRIEND_APPLICATION_LIST_UPDATED, { data: event.applications });
      case 'blocked':
        return emit(EVENT.BLACKLIST_UPDATED, { data: event.userIDList });
    }
  };

  return {
    hear,
    received,
    listed,
    /** The newest message that is known here; undefined where there is none. */
    newestOf: (conversationID: string) => newestKnown.get(conversationID),
  };
}

export type RecordReader = ReturnType<typeof createRecordReader>;
