/** A group's own id: up to 48 printable characters of English. Empty ones are made for who wants none. */
export const normalizeCustomGroupId = (id: string) => id.trim();

export function isValidCustomGroupId(id: string): boolean {
  const wanted = normalizeCustomGroupId(id);
  return wanted === '' || (!wanted.startsWith('@TGS') && /^[ -~]{1,48}$/.test(wanted));
}
