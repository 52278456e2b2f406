/** Red packets look the same in both themes. */
export const redpacketColors = {
  ground: '#FBDCD2',
  groundSoft: '#FFF4F0',
  text: '#5A2013',
  textSub: '#7A3322',
} as const;
