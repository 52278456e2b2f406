import { isCheapToParse } from './json';

/** Whether a field is a picture that is drawn with its chat; files are opened only by those who want to. */
const isDrawn = (name: string) => /url$/i.test(name) && name !== 'fileUrl';
/** Whether a field of a card is its picture; other addresses are links, which nobody follows unasked. */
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

/** Whether all pictures of a message pass a test, also those in cards within it, however deep. */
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

/** Also tests addresses in lists, from which the app would take one, too. */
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
