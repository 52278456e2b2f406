import { hasChinese } from '@/foundation/i18n/hasChinese';

const LONGEST_LATIN = 16;

/**
 * The name to show for a person. Ids and device names become "Viewer" with their last letters; a first and last name is
 * always kept, however long.
 */
export function liveDisplayName(raw: string | null | undefined, fallback: string): string {
  const name = (raw ?? '').trim();
  if (!name) return fallback;
  const isId = /^[0-9a-f]{16,}$/i.test(name) || /^[0-9a-f-]{32,}$/i.test(name);
  const isLong = name.length > LONGEST_LATIN && !hasChinese(name) && !/\s/.test(name);
  return isId || isLong ? fallback + name.slice(-4) : name;
}

/** A count that fits under an icon. */
export function formatStat(count: number): string {
  if (count >= 10_000) return `${(count / 10_000).toFixed(1)}w`;
  return count >= 1000 ? `${(count / 1000).toFixed(1)}k` : String(count);
}

export const formatThousands = (count: number): string =>
  String(count).replace(/\B(?=(\d{3})+$)/g, ',');
