/** The colours of controls on pictures and videos, the same in both themes. */
export const mediaColors = {
  ground: '#000000',
  text: '#FFFFFF',
  quiet: 'rgba(255, 255, 255, 0.3)',
  hint: 'rgba(255, 255, 255, 0.72)',
  shade: 'rgba(0, 0, 0, 0.45)',
} as const;
