export const LONGEST_ANNOUNCEMENT = 1000;

/** Counted in characters of the alphabet, so that no emoji is cut in two. */
export const withinLength = (text: string): string =>
  text.length <= LONGEST_ANNOUNCEMENT ? text : [...text].slice(0, LONGEST_ANNOUNCEMENT).join('');

/** At the end of what is written, on a line of its own. */
export const withNewLine = (text: string, line: string): string =>
  withinLength(text === '' || text.endsWith('\n') ? text + line : `${text}\n${line}`);

/** What somebody typed as an address; undefined when it is empty. */
export function linkFrom(typed: string): string | undefined {
  const address = typed.trim();
  if (/^https?:\/\//i.test(address)) return address;
  const rest = address.replace(/^\/+/, '');
  return rest ? `https://${rest}` : undefined;
}
