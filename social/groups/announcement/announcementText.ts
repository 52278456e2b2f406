export const GROUP_ANNOUNCEMENT_MAX_LENGTH = 1000;

/** Cut by whole characters, so that no emoji is split. */
export const truncateAnnouncementText = (text: string): string =>
  text.length <= GROUP_ANNOUNCEMENT_MAX_LENGTH
    ? text
    : [...text].slice(0, GROUP_ANNOUNCEMENT_MAX_LENGTH).join('');

/** Adds a line at the end of the text. */
export const appendLine = (text: string, line: string): string =>
  truncateAnnouncementText(text === '' || text.endsWith('\n') ? text + line : `${text}\n${line}`);

/** The typed text as a web address; undefined when it is empty. */
export function normalizeLinkInput(typed: string): string | undefined {
  const address = typed.trim();
  if (/^https?:\/\//i.test(address)) return address;
  const rest = address.replace(/^\/+/, '');
  return rest ? `https://${rest}` : undefined;
}
