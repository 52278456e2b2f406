/*
 * Gathers what the chat folder adds to the app: its pages, the work that runs during a session and
 * the steps before sign-out.
 */
import { offerLeftPhoto } from './composer/media/leftPhoto';
import { cleanKeptHistories } from './forward/keptHistories';
import { keepMessages } from './history/keptMessages';
import { keepChats } from './list/keptChats';
import { loadHeardVoices } from './media/heardVoices';
import type { Room } from './room.types';
import { chatScreens } from './screens';
import { followPush } from './session/followPush';
import { soundForMessages } from './session/soundForMessages';

/**
 * A function returned by a whileSignedIn entry is called at the session's end. The two loaders
 * drop their promise with void, so they have nothing to end.
 */
export const chat: Room = {
  screens: chatScreens,
  whileSignedIn: [
    followPush,
    soundForMessages,
    keepChats,
    keepMessages,
    offerLeftPhoto,
    () => void loadHeardVoices(),
    () => void cleanKeptHistories(),
  ],
  atSignOut: {
    // Imported when the step runs, which keeps both modules out of the start.
    push: async () => (await import('./session/pushRegistration')).unregisterTencentPush,
    im: async () => (await import('./session/imSession')).logoutTencentIM,
  },
};
