import { createBatcher } from '@/foundation/flow/createBatcher';
import type { ServiceAddress } from '@/platform/config/serviceAddress';
import { EVENT, TYPES } from '@/platform/im/constants';
import type { ChatSession, OpenChat } from '@/platform/im/engine/createEngine';
import type { UserProfile } from '@/platform/im/models/people';
import type { IMChat } from './chat.types';
import { ChatError } from './chatError';
import { createChatEvents } from './chatEvents';
import type { ChatConnection } from './chatConnection';
import { createConnection } from './connection';
import { createConversationCalls } from './conversationCalls';
import { createDrafts } from './drafts';
import { createGroupCalls } from './groupCalls';
import { createMessageCalls } from './messageCalls';
import { createMessageSending } from './messageSending';
import { createPeopleCalls } from './peopleCalls';
import { createRecordReader } from './recordReader';
import type { UploadFile } from './upload.types';

export interface ClientEnvironment {
  address(): ServiceAddress;
  WebSocket: typeof WebSocket;
  uploadFile: UploadFile;
  /** Calls back whenever the device is awake again; gives the way to stop. */
  onWake(listener: () => void): () => void;
  isOffline(): boolean;
  /** Calls back whenever the device's network has come, gone or changed. */
  onNetworkChange(listener: () => void): () => void;
}

/** Events that come within one frame of the screen are handled together. */
const FRAME = 16;

/** Connects an account to the chat service. Its chat object can be used until the session is closed. */
export function createOpenChat(surroundings: ClientEnvironment): OpenChat {
  // Distinguishes this run of the app from the same account on another device.
  const deviceID = `${Date.now().toString(36)}${Math.random().toString(36).slice(2)}`;
  return ({ SDKAppID, userID, userSig, guard }) => {
    const { api, im } = surroundings.address();
    let ownProfile: UserProfile | undefined;
    const onOwnProfile = (profile: UserProfile) => void (ownProfile = profile);
    let settleReady: { resolve(): void; reject(error: Error): void };
    const ready = new Promise<void>((resolve, reject) => (settleReady = { resolve, reject }));

    const events = createChatEvents();
    const { emit } = events;
    const records = createRecordReader({ userID, emit, onOwnProfile });
    const burst = createBatcher(records.hear, FRAME);
    const connection = createConnection({
      address: im,
      WebSocket: surroundings.WebSocket,
      login: { SDKAppID, userID, userSig, deviceID },
      isOffline: surroundings.isOffline,
      onEvent(event) {
        if (event.type !== 'kicked') burst.add([event]);
        else emit(EVENT.KICKED_OUT, { data: { type: event.reason } });
      },
      onSignedIn(isGap) {
        settleReady.resolve();
        if (isGap) emit(EVENT.HISTORY_GAP, { name: EVENT.HISTORY_GAP });
        emit(EVENT.SDK_READY, { name: EVENT.SDK_READY });
        emit(EVENT.NET_STATE_CHANGE, { data: { state: TYPES.NET_STATE_CONNECTED } });
      },
      onLost() {
        emit(EVENT.SDK_NOT_READY, { name: EVENT.SDK_NOT_READY });
        emit(EVENT.NET_STATE_CHANGE, { data: { state: TYPES.NET_STATE_CONNECTING } });
      },
      onRefused(error) {
        settleReady.reject(error);
        emit(EVENT.KICKED_OUT, { data: { type: TYPES.KICKED_OUT_USERSIG_EXPIRED } });
      },
    });
    const stopWaking = surroundings.onWake(connection.wake);
    const stopDoubting = surroundings.onNetworkChange(connection.checkConnection);

    const line: ChatConnection = { userID, call: connection.call, events, records };
    const { send, takeBack } = createMessageSending(line, {
      api,
      userSig,
      uploadFile: surroundings.uploadFile,
      guard: guard && { ...guard, check: (message) => guard.check(chat, message) },
      withdraw: (ID) =>
        connection.withdraw((frame) => frame.call === 'sendMessage' && frame.request.ID === ID),
    });
    const chat: IMChat = {
      isReady: connection.isSignedIn,
      getMyUserID: () => userID,
      on: events.on,
      off: events.off,
      ...createDrafts(userID, () => ownProfile),
      sendMessage: (message) => send(message),
      resendMessage: (message) => send(message),
      ...createMessageCalls(line, { api, userSig, withdraw: takeBack }),
      ...createConversationCalls(line),
      ...createPeopleCalls(line, onOwnProfile),
      ...createGroupCalls(line),
    };

    const session: ChatSession = {
      chat,
      ready,
      async close() {
        stopWaking();
        stopDoubting();
        burst.cancel();
        connection.close();
        settleReady.reject(new ChatError(-1, 'The session has ended'));
      },
    };
    return session;
  };
}
