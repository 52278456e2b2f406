import { normalizeExternalUrl } from '@/foundation/links/externalLinks';

const REPLAY =
  /^(?:vorna:\/\/replay\/+([^/?#]+)|https?:\/\/[^/]+\/api\/live\/replays\/([^/?#]+)\/share\/view\/?(?:[?#].*)?$)/i;
const LIVE = /^vorna:\/\/live\/+([^/?#]+)/i;
const LINKS = /(?:https?:\/\/|vorna:\/\/(?:replay|live)\/)[^\s<>"']+/gi;
const END = /[),.;，。]+$/;

/** A shared live or replay, and the post's text without its link. */
export type SharedLink = { kind: 'replay' | 'live'; id: string; words: string };

function parseSharedId(link: string, form: RegExp): string | undefined {
  const [, own, shared] = form.exec(normalizeExternalUrl(link)) ?? [];
  try {
    return decodeURIComponent(own ?? shared ?? '') || undefined;
  } catch {
    return undefined;
  }
}

/** The first replay that a text links to, else the first live room. */
export function findShareInText(text: string): SharedLink | undefined {
  const links = (text.match(LINKS) ?? []).map((link) => link.replace(END, ''));
  for (const [kind, form] of [
    ['replay', REPLAY],
    ['live', LIVE],
  ] as const) {
    for (const link of links) {
      const id = parseSharedId(link, form);
      if (!id) continue;
      const words = text
        .replace(link, () => '')
        .replace(/(\r?\n){2,}/g, '\n')
        .trim();
      return { kind, id, words };
    }
  }
  return undefined;
}
