import { v9LightColors } from '@/foundation/theme/tokens';

/** The colours of moderation pages: red for penalties in force, amber for waiting, green for restored accounts. */
export const appealColors = {
  text: v9LightColors.textTitle,
  tertiary: v9LightColors.textSub,
  track: v9LightColors.divider,
  ladderOn: '#E58A78',
  ladderOff: v9LightColors.divider,
  red: { ground: '#FDECE8', words: '#9A2F1B' },
  amber: { ground: '#FFF3DC', words: '#7A4A0C' },
  green: { ground: v9LightColors.incomeSoft, words: '#11613B' },
  blue: { ground: v9LightColors.brandSoft, words: v9LightColors.brandDeep },
  gray: { ground: v9LightColors.bgField, words: '#525B6B' },
} as const;

export type Tone = 'red' | 'amber' | 'green' | 'blue' | 'gray';
