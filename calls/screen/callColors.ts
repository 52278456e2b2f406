/** The colours of controls on videos, the same in both themes. */
export const callColors = {
  ground: '#000000',
  /** Of the small picture, while it is on its way. */
  small: '#22262E',
  text: '#FFFFFF',
  icon: '#14181F',
  button: 'rgba(255, 255, 255, 0.92)',
  pill: 'rgba(0, 0, 0, 0.55)',
  accept: '#1B8A4F',
  shadow: 'rgba(0, 0, 0, 0.6)',
} as const;
