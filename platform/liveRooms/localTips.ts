const idOf = (line: unknown) =>
  line instanceof Object && 'messageID' in line ? line.messageID : undefined;

/** `told` with the tips of the chat as it was `before`, each behind the line that it followed. */
export function withTips(
  told: readonly unknown[],
  before: readonly unknown[],
  isTip: (line: unknown) => boolean,
): unknown[] {
  const ids = new Set(told.map(idOf));
  const followers = new Map<unknown, unknown[]>();
  let last: unknown;
  for (const line of before) {
    if (isTip(line)) followers.set(last, [...(followers.get(last) ?? []), line]);
    else if (ids.has(idOf(line))) last = idOf(line);
  }
  const first = followers.get(undefined) ?? [];
  return [...first, ...told.flatMap((line) => [line, ...(followers.get(idOf(line)) ?? [])])];
}
