import type { commonStylesFor } from '@/foundation/theme/commonStyles';

/** Under a small picture: what somebody is called by, rather than an initial or a flower before it. */
export function callNameOf(name: string): string {
  const words = name.split(' ');
  return words.find((word) => /\p{L}{2}/u.test(word)) ?? words[0] ?? '';
}

const LONG_NAME = 32;

/** Where a name is read to its end, a long one is written smaller. */
export function wholeNameStyle(name: string, common: ReturnType<typeof commonStylesFor>) {
  // Chinese characters are twice as wide.
  const width = name.replace(/[\u2e80-\uffff]/g, 'mm').length;
  return width > LONG_NAME ? common.rowTitleMedium : common.titleMd;
}
