/** The colours of controls on pictures and videos, the same in both themes. */
export const liveColors = {
  text: '#FFFFFF',
  quiet: 'rgba(255, 255, 255, 0.72)',
  /** Around a field over a picture. */
  line: 'rgba(255, 255, 255, 0.24)',
  /** Around words without a ground of their own. */
  textShadow: 'rgba(0, 0, 0, 0.8)',
  /** The ground of a button whose action is done. */
  pressed: 'rgba(255, 255, 255, 0.2)',
  /** The sender's name in a chat line. */
  name: '#A8CCFF',
  ground: '#0B0E14',
  /** Where a camera is off. */
  rest: '#16233A',
  /** Under words and buttons, dark enough for white on any picture. */
  shade: 'rgba(11, 14, 20, 0.5)',
  deepShade: 'rgba(11, 14, 20, 0.72)',
  hostLine: 'rgba(0, 80, 200, 0.78)',
  onAir: '#D3442C',
  heart: '#FF4D6D',
  /** The frame around the sender of a gift. */
  giver: '#9B6BFF',
  brand: '#0067FE',
  player: '#2B3342',
  playerIcon: '#D0D5DD',
  done: '#16794A',
  cover: ['#E3E9F4', '#EEF2F8'],
  coverInTheDark: ['#2A3242', '#20232B'],
  warn: { ground: '#FFF1D6', text: '#5B3B00' },
  muted: { ground: '#EEF0F3', text: '#475467' },
} as const;
