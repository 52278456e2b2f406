import { useAppTheme } from '@/foundation/theme/theme';

/** Its paper and what is written on it, the same in both themes. */
const paper = { ground: '#C0301D', groundSoft: '#A52415', text: '#FFF6E5', textSub: '#FFE6C7' };

/** Once there is nothing left in it for whoever looks, it no longer asks for attention. */
const spent = {
  light: { ground: '#FBDCD2', groundSoft: '#FFF4F0', text: '#5A2013', textSub: '#7A3322' },
  dark: { ground: '#4A2A22', groundSoft: '#3A231D', text: '#FFE3D8', textSub: '#F0BBA8' },
};

export function useRedpacketColors(isSpent = false): typeof paper {
  const { resolvedScheme } = useAppTheme();
  return isSpent ? spent[resolvedScheme] : paper;
}

export const envelopeColors = {
  ...paper,
  flap: ['#D03A24', '#C0301D'],
  inside: '#7A160D',
  letter: '#FFF6E5',
  ink: '#A02312',
  gold: '#FFCF6B',
} as const;

export const sealColors = {
  ground: ['#FFE08A', '#F3B233'],
  rim: '#FFF0C2',
  /** Shows through while a finger is on it. */
  shade: '#B87503',
  text: '#7A2410',
} as const;
export const confettiColors = ['#FFC93C', '#FFE9A8', '#F47A5C', '#FFFFFF'];
