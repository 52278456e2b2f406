/** Of cards in chats, which lie among dark bubbles there. */
export const redpacketCardInTheDark = {
  ground: '#4A2A22',
  groundSoft: '#3A231D',
  text: '#FFE3D8',
  textSub: '#F0BBA8',
} as const;

/** An open red packet looks the same in both themes. */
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
