/** In the order of the emoji panel: the most used ones first. */
const CHARACTERS = [
  ['Smile', '🙂'],
  ['KindSmile', '😊'],
  ['Cheerful', '😁'],
  ['Guffaw', '😄'],
  ['Giggle', '😆'],
  ['Hehe', '😅'],
  ['Haha', '😂'],
  ['TearsLaugh', '🤣'],
  ['Lustful', '😍'],
  ['Stareyes', '🤩'],
  ['Kiss', '😘'],
  ['Expect', '🤗'],
  ['Blink', '😉'],
  ['Convinced', '😌'],
  ['Complacent', '😏'],
  ['Silly', '🤪'],
  ['Speechless', '😶'],
  ['Silent', '😑'],
  ['Askance', '🙄'],
  ['ShutUp', '🤐'],
  ['Tact', '🤫'],
  ['Yawn', '🥱'],
  ['Mask', '😷'],
  ['Rich', '🤑'],
  ['Sigh', '😔'],
  ['Sorrow', '😢'],
  ['Wail', '😭'],
  ['Trapped', '😫'],
  ['Fear', '😨'],
  ['Amazed', '😮'],
  ['Surprised', '😲'],
  ['BareTeeth', '😬'],
  ['FlareUp', '😤'],
  ['Rage', '😡'],
  ['Daemon', '😈'],
  ['Monster', '👹'],
  ['Fool', '🤡'],
  ['Skull', '💀'],
  ['Shit', '💩'],
  ['Pig', '🐷'],
  ['Like', '👍'],
  ['Ok', '👌'],
  ['Bless', '🙏'],
  ['666', '🤙'],
  ['Heart', '❤️'],
  ['Flower', '🌹'],
  ['Celebrate', '🎉'],
  ['Cake', '🎂'],
  ['RedPacket', '🧧'],
  ['Fortune', '💰'],
  ['Beer', '🍺'],
  ['Coffee', '☕'],
  ['Watermelon', '🍉'],
  ['857', '🎵'],
  ['Sun', '☀️'],
  ['Moon', '🌙'],
  ['Star', '⭐'],
  ['Cow', '🐮'],
  ['Bombs', '💣'],
  ['Knife', '🔪'],
  ['Prohibit', '🚫'],
  ['Ai', '❤️'],
] as const;

export type BasicEmojiName = (typeof CHARACTERS)[number][0];
export type BasicEmojiKey = `[TUIEmoji_${BasicEmojiName}]`;

/** The basic emoji as they travel in texts, such as "[TUIEmoji_Smile]", each with its character. */
export const BASIC_EMOJI: ReadonlyMap<string, string> = new Map(
  CHARACTERS.map(([name, character]) => [`[TUIEmoji_${name}]`, character]),
);

/** The text with every basic emoji key turned into its character. */
export function withEmojiCharacters(text: string): string {
  if (!text.includes('[TUIEmoji_')) return text;
  return text.replace(/\[TUIEmoji_\w+\]/g, (key) => BASIC_EMOJI.get(key) ?? key);
}
