/** Red packets look the same in both themes. */
export const redpacketColors = {
  ground: '#FBDCD2',
  groundSoft: '#FFF4F0',
  text: '#5A2013',
  textSub: '#7A3322',
  flap: '#F7C9BA',
  seal: '#D9482F',
  onSeal: '#FFFFFF',
  confetti: ['#FFC93C', '#D9482F', '#F47A5C', '#FFE9A8'],
} as const;
