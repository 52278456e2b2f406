import type { IMChat } from '@/platform/im/client/chat.types';
import { ChatError } from '@/platform/im/client/chatError';
import { ERROR_CODE } from '@/platform/im/constants';
import type { ConversationBook } from './conversationBook';
import type { MessageModels } from './messageModel';
import type { Translate } from './messageText';
import type { OwnEngineStore } from './store';
import type { Timelines } from './timelines';

/** A login. Operations compare it with the current one, so that none goes on in the next login. */
export interface EngineSession {
  chat: IMChat;
  /** Loads after a pause what the service has refused on a standing line. */
  refreshLater(): void;
}

/** Shared by the engine's services. */
export interface EngineContext {
  store: OwnEngineStore;
  t: Translate;
  models: MessageModels;
  timelines: Timelines;
  conversations: ConversationBook;
  session(): EngineSession | undefined;
}

/** The present login; fails while nobody is signed in. */
export function requireSession(context: EngineContext): EngineSession {
  const session = context.session();
  if (!session) throw new ChatError(ERROR_CODE.OFFLINE, 'IM_NOT_READY');
  return session;
}
