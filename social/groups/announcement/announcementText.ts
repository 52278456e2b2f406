export const GROUP_ANNOUNCEMENT_MAX_LENGTH = 1000;

/** Counted in characters of the alphabet, so that no emoji is cut in two. */
export const truncateAnnouncementText = (text: string): string =>
  text.length <= GROUP_ANNOUNCEMENT_MAX_LENGTH
    ? text
    : [...text].slice(0, GROUP_ANNOUNCEMENT_MAX_LENGTH).join('');

/** At the end of what is written, on a line of its own. */
export const appendLine = (text: string, line: string): string =>
  truncateAnnouncementText(text === '' || text.endsWith('\n') ? text + line : `${text}\n${line}`);

/** What somebody typed as an address; undefined when it is empty. */
export function normalizeLinkInput(typed: string): string | undefined {
  const address = typed.trim();
  if (/^https?:\/\//i.test(address)) return address;
  const rest = address.replace(/^\/+/, '');
  return rest ? `https://${rest}` : undefined;
}
