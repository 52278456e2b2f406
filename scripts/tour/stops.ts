import type { Tour } from './tour';

/** Brings the app to what the picture shows, from the list of chats on. */
export type Stop = (tour: Tour) => Promise<unknown>;

/**
 * What a picture is taken of, beside every page that opens without parameters: those come by
 * themselves. A new screen is one line.
 */
export const stops: Record<string, Stop> = {
  chats: async () => {},
  'chats swiped': (tour) => tour.drag('Leo Tanaka', -160),
  'new chat': (tour) => tour.tap('chatList.newChat'),
  'new group people': (tour) => tour.tap('chatList.newChat', 'Conversation.NEW_GROUP'),
  'language sheet': async (tour) => {
    await tour.open('GeneralSettings');
    await tour.tap('settings.language');
  },
  chat: (tour) => tour.openChat('Leo Tanaka'),
  group: (tour) => tour.openChat('Saturday hikers 🥾'),
  'group details': async (tour) => {
    await tour.openChat('Saturday hikers 🥾');
    await tour.tap('ChatSetting.GROUP_DETAILS');
  },
};
