/** A group's custom id: up to 48 printable ASCII characters. For an empty one the service makes an id. */
export const normalizeCustomGroupId = (id: string) => id.trim();

export function isValidCustomGroupId(id: string): boolean {
  const wanted = normalizeCustomGroupId(id);
  return wanted === '' || (!wanted.startsWith('@TGS') && /^[ -~]{1,48}$/.test(wanted));
}
