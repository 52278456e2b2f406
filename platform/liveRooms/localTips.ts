import type { Barrage } from './records';

/** `told` with the tips of the chat as it was `before`, each behind the line that it followed. */
export function withTips<T extends Pick<Barrage, 'messageID'>>(
  told: readonly T[],
  before: readonly T[],
  isTip: (line: T) => boolean,
): T[] {
  const ids = new Set(told.map(({ messageID }) => messageID));
  const followers = new Map<string | undefined, T[]>();
  let last: string | undefined;
  for (const line of before) {
    if (isTip(line)) followers.set(last, [...(followers.get(last) ?? []), line]);
    else if (ids.has(line.messageID)) last = line.messageID;
  }
  const first = followers.get(undefined) ?? [];
  return [...first, ...told.flatMap((line) => [line, ...(followers.get(line.messageID) ?? [])])];
}
