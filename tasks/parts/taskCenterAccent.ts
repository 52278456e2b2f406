/** The colours of the drawings and of the texts beside them, the same in both themes. */
export const TASK_CENTER_ACCENT = {
  primary: '#0067FE',
  /** The gradient behind the texts, from left to right. */
  hero: ['#0067FE', '#0A56C9'],
  sky: '#4FA3FF',
  light: '#A9D2FF',
  gold: '#FFC93C',
  paleGold: '#FFE39A',
  ink: '#14284B',
  white: '#FFFFFF',
  /** On the poster's black. */
  grey: '#A3A9B5',
  /** Upon the blue. */
  veil: 'rgba(255, 255, 255, 0.16)',
  soft: 'rgba(255, 255, 255, 0.82)',
} as const;
