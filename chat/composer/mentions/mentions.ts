/** A person mentioned in a text, and the name that stands after the "@". */
export interface MentionTarget {
  userID: string;
  displayName: string;
}

interface Place {
  target: MentionTarget;
  start: number;
  end: number;
}

const isSpace = (character: string | undefined) => character !== undefined && /\s/.test(character);

/** Where the mentions stand in a text, each at one place at most, the longer names first. */
function placesOf(text: string, mentions: readonly MentionTarget[]): Place[] {
  const left = mentions
    .filter(({ userID, displayName }) => userID && displayName)
    .sort((a, b) => b.displayName.length - a.displayName.length);
  const places: Place[] = [];
  for (let start = text.indexOf('@'); start >= 0;) {
    const found = left.findIndex(({ displayName }) => text.startsWith(displayName, start + 1));
    const target = left[found];
    const end = start + 1 + (target?.displayName.length ?? 0);
    // An "@" right after a letter or a digit belongs to an e-mail address.
    if (target && !/[A-Za-z0-9]$/.test(text.slice(0, start))) {
      places.push({ target, start, end });
      left.splice(found, 1);
    }
    start = text.indexOf('@', end);
  }
  return places;
}

/** The ids of the people mentioned in the text. A name that goes on in letters is another name. */
export function namedUsers(text: string, mentions: readonly MentionTarget[]): string[] {
  const named = placesOf(text, mentions).filter(
    ({ end }) => !/^[\p{L}\p{N}]/u.test(text.slice(end)),
  );
  return [...new Set(named.map(({ target }) => target.userID))];
}

export interface MentionTokenDeletion {
  userID: string;
  nextText: string;
}

/** Deleting one character of a mention, or the space behind it, removes the whole name. */
export function removeMentionTokenForSingleCharacterDeletion(
  previous: string,
  next: string,
  mentions: readonly MentionTarget[],
): MentionTokenDeletion | null {
  if (next.length !== previous.length - 1) return null;
  let deleted = 0;
  while (deleted < next.length && next[deleted] === previous[deleted]) deleted += 1;
  // Another text, such as one that was pasted over it, may be shorter by one, too.
  if (next.slice(deleted) !== previous.slice(deleted + 1)) return null;
  for (const { target, start, end } of placesOf(previous, mentions)) {
    const endWithSpace = isSpace(previous[end]) ? end + 1 : end;
    if (deleted >= start && deleted < endWithSpace) {
      const nextText = previous.slice(0, start) + previous.slice(endWithSpace);
      return { userID: target.userID, nextText };
    }
  }
  return null;
}

export interface StaleMentionDeletionGuard {
  /** Milliseconds. */
  expiresAt: number;
  /** The text without the name, and the text that still had it. */
  replacementText: string;
  staleText: string;
}

const OPEN_QUERY = /@[^@\s]*$/;

/** After a mention was removed, a phone's field may still report the text from before. */
export function shouldSuppressStaleMentionDeletionValue(
  text: string,
  guard: StaleMentionDeletionGuard,
  now = Date.now(),
): boolean {
  return (
    now <= guard.expiresAt &&
    text.length > guard.replacementText.length &&
    guard.staleText.trimEnd().startsWith(text) &&
    OPEN_QUERY.test(text)
  );
}

/** The text typed after an "@" at the end; null without one. */
export function getActiveMentionQuery(text: string): string | null {
  const query = /(?<![A-Za-z0-9])@([^@\s]*)$/.exec(text);
  return query?.[1]?.toLocaleLowerCase() ?? null;
}

/** The text without the "@" and the letters typed to find a person. */
export const withoutMentionQuery = (text: string): string =>
  getActiveMentionQuery(text) === null ? text : text.replace(OPEN_QUERY, '');

/** The text with a mention at its end, in place of the letters typed to find the person. */
export function withMention(text: string, displayName: string): string {
  const before = withoutMentionQuery(text);
  const gap = before === '' || isSpace(before.at(-1)) ? '' : ' ';
  return `${before}${gap}@${displayName} `;
}
