/** Of the drawings; they and what stands beside them look the same in both themes. */
export const TASK_CENTER_ACCENT = {
  primary: '#0067FE',
  /** From left to right, under the words of the task center's pages. */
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
