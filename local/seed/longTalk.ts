/** What two old friends write each other over the years, in no particular order. */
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
