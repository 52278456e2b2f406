import { TUIChatEngine } from '@/platform/im/engine';

export type ChatMediaKind = 'image' | 'video' | 'audio' | 'file';

export interface ChatMediaCacheRequest {
  /** The address as the message carries it. */
  sourceUri: string;
  kind: ChatMediaKind;
  /** Without it, an address with another query is another file. */
  messageId?: string;
  /** Only its ending is used. */
  fileName?: string;
}

const EXTENSIONS: Record<ChatMediaKind, string> = {
  image: 'jpg',
  video: 'mp4',
  audio: 'm4a',
  file: 'bin',
};

export const isRemoteChatMediaUri = (uri: string) => /^https?:\/\//i.test(uri.trim());

const withoutFragment = (uri: string) => uri.split('#', 1)[0] ?? '';

/** The address without its query and fragment, such as signatures, which differ between requests. */
function canonicalizeChatMediaUri(uri: string): string {
  const source = uri.trim();
  return isRemoteChatMediaUri(source) ? (withoutFragment(source).split('?', 1)[0] ?? '') : source;
}

/** An ending such as "#.mp4" wins: senders add it where the address itself says nothing. */
function extensionOf(name = ''): string | undefined {
  const text = name.trim();
  const ending = /#\.([a-z0-9]{1,10})$/i.exec(text) ?? /\.([a-z0-9]{1,10})$/i.exec(cut(text));
  return ending?.[1]?.toLowerCase();
}
const cut = (text: string) => text.split(/[?#]/, 1)[0] ?? '';

function hash(text: string, start: number, multiplier: number): string {
  let value = start;
  for (let at = 0; at < text.length; at += 1) {
    value = Math.imul(value ^ text.charCodeAt(at), multiplier);
  }
  return (value >>> 0).toString(16).padStart(8, '0');
}

/** Names of files that are on devices already depend on every step of this. */
export function buildChatMediaCacheFileName(request: ChatMediaCacheRequest): string {
  const { kind, fileName } = request;
  const source = request.sourceUri.trim();
  const messageId = request.messageId?.trim();
  const address = messageId ? canonicalizeChatMediaUri(source) : withoutFragment(source);
  const key = [kind, messageId || 'no-message', address].join('|');
  const name = hash(key, 0x811c9dc5, 0x01000193) + hash(key, 0x9e3779b9, 0x85ebca6b);
  return `${kind}-${name}.${extensionOf(fileName) ?? extensionOf(source) ?? EXTENSIONS[kind]}`;
}

/** The folder of an account's media; of the signed-in account when left out. */
export function resolveChatMediaCacheScope(userID = TUIChatEngine.getMyUserID()): string {
  const name = userID
    .trim()
    .replace(/[^A-Za-z0-9._-]/g, '_')
    .slice(0, 96);
  // A name of dots alone would be another folder than its own.
  return /^\.+$/.test(name) ? name.replaceAll('.', '_') : name || 'anonymous';
}

export function formatChatMediaCacheSize(bytes: number): string {
  let size = Number.isFinite(bytes) ? Math.max(0, bytes) : 0;
  if (size < 1024) return `${Math.round(size)} B`;
  const units = ['KB', 'MB', 'GB'];
  let unit = units.shift();
  for (size /= 1024; size >= 1024 && units.length > 0; size /= 1024) unit = units.shift();
  const scale = size >= 100 ? 1 : size >= 10 ? 10 : 100;
  return `${Math.round(size * scale) / scale} ${unit}`;
}
