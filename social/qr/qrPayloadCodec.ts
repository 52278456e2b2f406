import { isValidEvmAddress } from '@/foundation/api/wallet/tokens';

const OWN = /^vorna:\/\//i;
const WEB = /^https?:\/\//i;
const ADDRESSES = /0x[0-9a-f]{40}(?![0-9a-f])/gi;
const PAYS = /^ethereum:(0x[0-9a-f]{40})(?![0-9a-f])/i;

const buildQrPayload = (path: string, id: string): string =>
  id.trim() ? `vorna://${path}=${encodeURIComponent(id.trim())}` : '';

export const buildImUserProfileQrPayload = (imUserId: string) =>
  buildQrPayload('profile?userID', imUserId);
export const buildVornaGroupQrPayload = (groupID: string) =>
  buildQrPayload('group?groupID', groupID);

interface Link {
  path: string;
  /** The first of these parameters that is filled in. */
  first(...names: string[]): string | undefined;
  /** The last piece of the path. */
  last: string | undefined;
}

/** Our own links are read as web addresses, since `URL` parses other schemes differently on each platform. */
function readLink(text: string): Link | undefined {
  try {
    const { pathname, searchParams } = new URL(text.replace(OWN, 'https://vorna.invalid/'));
    return {
      path: pathname,
      first: (...names) => names.map((name) => searchParams.get(name)?.trim()).find(Boolean),
      last: decodeURIComponent(pathname.split('/').findLast(Boolean) ?? '') || undefined,
    };
  } catch {
    return undefined;
  }
}

/** The user id or Vorna ID in a scanned text. Check for a group first: this takes a group's code for a user. */
export function parseUserIDFromScan(scanned: string): string | null {
  const text = scanned.trim();
  const isOwn = OWN.test(text);
  if (!text || (!isOwn && !WEB.test(text) && !text.includes(' '))) return text || null;
  const link = readLink(text);
  const found =
    link?.first('vornaId', 'vornaid', 'vorna_id', 'userID', 'userId', 'userid') ?? link?.last;
  return found ?? (isOwn ? null : text);
}

export function parseGroupIDFromScan(scanned: string): string | null {
  const text = scanned.trim();
  if (/^@TGS#\S+$/i.test(text)) return text;
  const isOwn = OWN.test(text);
  if (!isOwn && !WEB.test(text)) return null;
  const link = readLink(text);
  const isGroup = isOwn ? link?.path.startsWith('/group') : link?.path.includes('/group');
  return (isGroup && (link?.first('groupID', 'groupId', 'groupid') ?? link?.last)) || null;
}

/**
 * The wallet address that a scanned text names as the receiver of a payment. A longer run of digits is a transaction or
 * a key, never an address. In a link for a token transfer the first address is the token's contract, and the receiver
 * stands in the query. A text with several addresses is refused, as it isn't clear which one is paid.
 */
export function parseEvmAddressFromScan(scanned: string): string | null {
  const text = scanned.trim();
  const call = /^(?:ethereum:|https?:\/\/)[^?]*0x[0-9a-f]{40}(?:@\w+)?\/(\w+)(\?.*)?$/i.exec(text);
  if (call) {
    const [, name, query] = call;
    const recipient = new URLSearchParams(query).get('address') ?? '';
    return name === 'transfer' && isValidEvmAddress(recipient) ? recipient.trim() : null;
  }
  const named = PAYS.exec(text)?.slice(1) ?? text.match(ADDRESSES) ?? [];
  const [found, ...others] = new Set(named);
  return found?.startsWith('0x') && others.length === 0 ? found : null;
}

export interface QrViewer {
  imUserId?: string | null;
  vornaId?: string | null;
}

export function isOwnProfileQrPayload(scanned: string, viewer: QrViewer): boolean {
  const text = scanned.trim();
  if (!text) return false;
  const named = parseUserIDFromScan(text) ?? text;
  const [imUserId, vornaId] = [viewer.imUserId?.trim(), viewer.vornaId?.trim()];
  return (
    (!!imUserId && named === imUserId) ||
    (!!vornaId && named.toLowerCase() === vornaId.toLowerCase())
  );
}
