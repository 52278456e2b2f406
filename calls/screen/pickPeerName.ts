/** An id of the chat service, where a name should be. */
function looksLikeRawImUserId(name: string, peerId: string): boolean {
  const text = name.trim();
  return (
    text === '' ||
    text === '—' ||
    text === peerId.trim() ||
    /^[0-9a-f-]{20,}$/i.test(text) ||
    /^\S{28,}$/.test(text)
  );
}

/** The first of these that is a name. */
export const pickPeerName = (
  peerId: string,
  ...names: (string | undefined)[]
): string | undefined =>
  names.find((name) => name !== undefined && !looksLikeRawImUserId(name, peerId))?.trim();
