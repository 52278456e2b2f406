const SHOWN_BEFORE = 24;

/** A long text cut to the place of the search word, and split around it. */
export function matchedText(
  text: string,
  word: string,
): [before: string, match: string, after: string] {
  const line = text.replace(/\s+/g, ' ').trim();
  const at = line.toLowerCase().indexOf(word.toLowerCase());
  if (at < 0) return [line, '', ''];
  const start = at > SHOWN_BEFORE * 2 ? at - SHOWN_BEFORE : 0;
  const end = at + word.length;
  return [(start > 0 ? '…' : '') + line.slice(start, at), line.slice(at, end), line.slice(end)];
}
