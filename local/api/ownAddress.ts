import { isQuickToRead } from './json';

/** Every name under which a client has ever written the address of a picture, a recording or a file. */
const isMedia = (name: string) => /(url|avatar)$/i.test(name);
/** Stickers are known by name, or by an address in its place. */
const isStickerAddress = (name: string, field: unknown) =>
  /^data$/i.test(name) && typeof field === 'string' && /^\s*https?:/i.test(field);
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

/** The same for everything that a record holds, however deep, and for the cards written in it. */
export function hasOwnAddresses(value: unknown, isPicture = isMedia): boolean {
  if (typeof value === 'string') {
    if (!mayBeCard(value)) return true;
    return isQuickToRead(value, MOST_PARTS_OF_CARD) && hasOwnAddresses(readCard(value), isCover);
  }
  if (typeof value !== 'object' || value === null) return true;
  return Object.entries(value).every(([name, field]) =>
    isPicture(name) || isStickerAddress(name, field)
      ? areOwn(field)
      : hasOwnAddresses(field, isPicture),
  );
}

/** Readers take an address out of a list, too. */
function areOwn(field: unknown): boolean {
  if (typeof field === 'string') return isOwnAddress(field.trim());
  return typeof field !== 'object' || field === null || Object.values(field).every(areOwn);
}

const mayBeCard = (text: string) => /^\s*[{["]/.test(text);

function readCard(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
