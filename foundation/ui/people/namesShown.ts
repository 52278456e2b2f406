import type { commonStylesFor } from '@/foundation/theme/commonStyles';

/** The name under a small picture: the first real word, rather than an initial or an emoji. */
export function callNameOf(name: string): string {
  const words = name.split(' ');
  return words.find((word) => /\p{L}{2}/u.test(word)) ?? words[0] ?? '';
}

const LONG_NAME = 32;

/** Names that are shown in full are written smaller when they are long. */
export function wholeNameStyle(name: string, common: ReturnType<typeof commonStylesFor>) {
  // Chinese characters are twice as wide.
  const width = name.replace(/[\u2e80-\uffff]/g, 'mm').length;
  return width > LONG_NAME ? common.rowTitleMedium : common.titleMd;
}
