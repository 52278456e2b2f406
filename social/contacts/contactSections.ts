import type { Friend } from '@/platform/im/models';

export const friendDisplayName = ({ remark, profile, userID }: Friend): string =>
  (remark || profile.nick || userID).trim();

/** The first character, in the order of pinyin, that takes each letter; none begins with I, U or V. */
const FIRST_OF_LETTER = [
  ...['A阿', 'B八', 'C嚓', 'D哒', 'E妸', 'F发', 'G旮', 'H哈', 'J讥', 'K咔', 'L垃', 'M妈'],
  ...['N拿', 'O噢', 'P趴', 'Q七', 'R呥', 'S仨', 'T他', 'W屲', 'X夕', 'Y丫', 'Z匝'],
];
const pinyin = new Intl.Collator('zh-CN');

export function initialOf(name: string): string {
  const first = name.charAt(0);
  if (/^[a-z]$/i.test(first)) return first.toUpperCase();
  if (!/^[\u3400-\u9fff]$/.test(first)) return '#';
  const letter = FIRST_OF_LETTER.findLast((entry) => pinyin.compare(first, entry.slice(1)) >= 0);
  return letter?.[0] ?? '#';
}

export type ContactItem =
  | { kind: 'letter'; key: string; letter: string }
  | {
      kind: 'friend';
      key: string;
      friend: Friend;
      name: string;
      isFirst: boolean;
      isLast: boolean;
    };

/** Friends below their letters, A to Z, then everybody else. */
export function buildContactItems(friends: readonly Friend[]): ContactItem[] {
  const sections = new Map<string, { friend: Friend; name: string }[]>();
  for (const friend of friends) {
    const name = friendDisplayName(friend);
    const letter = initialOf(name);
    const section = sections.get(letter) ?? [];
    section.push({ friend, name });
    sections.set(letter, section);
  }
  const place = (letter: string) => (letter === '#' ? 'Z#' : letter);
  return [...sections]
    .sort(([a], [b]) => (place(a) < place(b) ? -1 : 1))
    .flatMap(([letter, people]) => [
      { kind: 'letter' as const, key: `letter ${letter}`, letter },
      ...people
        .sort((a, b) => pinyin.compare(a.name, b.name))
        .map(({ friend, name }, index) => ({
          kind: 'friend' as const,
          key: friend.userID,
          friend,
          name,
          isFirst: index === 0,
          isLast: index === people.length - 1,
        })),
    ]);
}
