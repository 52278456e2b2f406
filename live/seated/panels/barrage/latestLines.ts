const MOST_LINES = 100;

/** Nobody scrolls back through thousands of lines while a live goes on. */
export const latestLines = <Line>(lines: readonly Line[]): readonly Line[] =>
  lines.length > MOST_LINES ? lines.slice(-MOST_LINES) : lines;
