import type { IMChat, IMChatEvents } from '@/platform/im/client/chat.types';
import { EVENT } from '@/platform/im/constants';
import { canCall } from './canCall';

interface CallKitLogin {
  /** Invitations come over its line, so people with either kind of build ring each other. */
  chat: IMChat;
  /** The account's sign-in to the chat service. */
  signedIn: Promise<unknown> | null;
  onMessages(event: IMChatEvents[typeof EVENT.MESSAGE_RECEIVED]): void;
}

let stopHearing = () => {};

/** Calls in builds without `LIVEKIT_CALL_ENABLED`: they run like all others, but the app says how long they ring. */
export const TUICallKit = {
  /** Whether this device can make calls at all. */
  canCall,
  /** Told to the call service with each call: the seconds until an unanswered one ends. */
  callParams: { timeout: 30 },
  /** Hears calls from now on. Fails where the chat service refuses the account. */
  async login({ chat, signedIn, onMessages }: CallKitLogin): Promise<void> {
    stopHearing();
    chat.on(EVENT.MESSAGE_RECEIVED, onMessages);
    stopHearing = () => chat.off(EVENT.MESSAGE_RECEIVED, onMessages);
    await signedIn;
  },
  logout(): void {
    stopHearing();
    stopHearing = () => {};
  },
};
