import type { LongTalkMessage } from '@/local/im/bulkSeed';
import { TYPES } from '@/platform/im/constants';
import type { MessagePayloads } from '@/platform/im/models/messages';
import type { AudioPayload, FilePayload, ImageInfo } from '@/platform/im/models/payloads';

/** Messages that two old friends write over the years, in no particular order. */
const LINES = [
  'Morning!',
  'On my way, ten minutes',
  'Did you eat already?',
  'Haha no way',
  'The train is late again',
  'Can you call me later?',
  'Look at this sky',
  'I found the book you meant',
  'Same place as last time?',
  'Sleep well 🌙',
  'Tea or coffee?',
  'Tell your sister hi from me',
  'I will bring the cake',
  'It is raining sideways here',
  'Done! Finally.',
  'Thanks for yesterday, that was good',
  'What was the name of that song?',
  'Two tickets left, shall I take them?',
  'My phone is at 3%, see you there',
  'You were right about the soup',
  'No rush',
  'The cat is on the keyboard again',
  'Guess who just walked in',
  'Saved you a seat',
  'I miss the sea a bit today',
  'Okay okay, you win',
  'Home safe ✅',
];

/** Steps through the lines so that neighbours change from one time to the next. */
export const longTalkLine = (index: number): string =>
  LINES[(index * 7 + Math.floor(index / LINES.length)) % LINES.length] ?? '';

/** Files that a long talk comes back to again and again. */
export interface LongTalkMedia {
  pictures: readonly ImageInfo[];
  voice: AudioPayload;
  file: FilePayload;
}

/** The pictures, the voice and the file in these messages. */
export function longTalkMedia(messages: readonly LongTalkMessage[]): LongTalkMedia {
  const payloads = <T extends keyof MessagePayloads>(type: T) =>
    messages.flatMap((message) =>
      message.type === type ? [message.payload as MessagePayloads[T]] : [],
    );
  const [voice] = payloads(TYPES.MSG_AUDIO);
  const [file] = payloads(TYPES.MSG_FILE);
  if (!voice || !file) throw new Error('Nothing to hear or to open');
  const pictures = payloads(TYPES.MSG_IMAGE).flatMap(({ imageInfoArray }) =>
    imageInfoArray.slice(0, 1),
  );
  return { pictures, voice, file };
}

const LONG_WORDS =
  'So, the whole story: the ferry left without us, the next one had no room for the bikes, and the man at the kiosk knew somebody with a van. We were home at two in the morning, soaked and very happy.';

/** The message at this place of a long chat: mostly text, now and then a picture, voice, sticker or file. */
export function mixedTalkMessage(
  index: number,
  { pictures, voice, file }: LongTalkMedia,
): string | LongTalkMessage {
  const picture = pictures[Math.floor(index / 9) % pictures.length];
  if (index % 9 === 4 && picture) {
    const imageInfoArray = [1, 2, 3].map((type) => ({ ...picture, type }));
    return { type: TYPES.MSG_IMAGE, payload: { imageFormat: 'png', imageInfoArray } };
  }
  if (index % 23 === 7) return { type: TYPES.MSG_AUDIO, payload: voice };
  if (index % 31 === 12) {
    return { type: TYPES.MSG_FACE, payload: { index: 3, data: 'cat-love@2x.png' } };
  }
  if (index % 57 === 20) return { type: TYPES.MSG_FILE, payload: file };
  return index % 13 === 6 ? LONG_WORDS : longTalkLine(index);
}
