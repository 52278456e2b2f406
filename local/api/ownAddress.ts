import { isCheapToParse } from './json';

/** Files are only opened by whoever wants to; everything else is drawn as soon as its chat is. */
const isDrawn = (name: string) => /url$/i.test(name) && name !== 'fileUrl';
/** Other addresses in a card are links, which nobody follows without wanting to. */
const isCover = (name: string) => name === 'coverUrl';
const MOST_PARTS_OF_CARD = 2000;

/**
 * Whether a picture or file lies with this service. A foreign host would learn who looks at it, and when.
 * The port may be that of an earlier day.
 */
export function isOwnAddress(address: string): boolean {
  if (address === '') return true;
  if (!URL.canParse(address)) return false;
  const url = new URL(address);
  return /^https?:$/.test(url.protocol) && /^(localhost|127\.0\.0\.1)$/.test(url.hostname);
}

type Test = (address: string) => boolean;

/** Whether each picture passes that a message shows, also within the cards written in it, however deep. */
export function everyPicture(value: unknown, passes: Test, isPicture = isDrawn): boolean {
  if (typeof value === 'string') {
    if (!mayBeCard(value)) return true;
    const isQuick = isCheapToParse(value, MOST_PARTS_OF_CARD);
    return isQuick && everyPicture(readCard(value), passes, isCover);
  }
  if (typeof value !== 'object' || value === null) return true;
  return Object.entries(value).every(([name, field]) =>
    isPicture(name) ? all(field, passes) : everyPicture(field, passes, isPicture),
  );
}

/** Readers take an address out of a list, too. */
function all(field: unknown, passes: Test): boolean {
  if (typeof field === 'string') return passes(field.trim());
  return (
    typeof field !== 'object' ||
    field === null ||
    Object.values(field).every((one) => all(one, passes))
  );
}

const mayBeCard = (text: string) => /^\s*[{["]/.test(text);

function readCard(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
