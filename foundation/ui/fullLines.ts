/** For bubbles. In browsers, lines that end early for the sake of the last one would leave them too wide. */
export const FULL_LINES = { textWrapStyle: 'auto' };
