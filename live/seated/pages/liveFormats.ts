import { twoDigits } from '@/foundation/time/timeFormat';

/** The number of viewers, short enough for a card: "999", "1.2k"; "" for none. */
export function formatViewers(count: unknown): string {
  const viewers = Number(count);
  if (!Number.isFinite(viewers) || viewers <= 0) return '';
  if (viewers < 1000) return String(Math.round(viewers));
  return `${Math.round(viewers / 100) / 10}k`;
}

/** How long a live has run, always with its hours: "01:02:05". */
export function formatLiveDuration(since: number, now: number): string {
  const seconds = Math.max(0, Math.floor(now / 1000) - Math.floor(since / 1000));
  return [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60]
    .map(twoDigits)
    .join(':');
}

/** Whole minutes; any time above 0 counts as at least one. */
export function toWholeMinutes(milliseconds: number): number {
  return milliseconds > 0 ? Math.max(1, Math.round(milliseconds / 60_000)) : 0;
}

export interface NetworkReading {
  text: string;
  isBad: boolean;
}

export const formatNetworkDelay = (milliseconds = 0): NetworkReading => ({
  text: `${Math.round(milliseconds)}ms`,
  isBad: milliseconds > 100,
});

/** Lost packets come as a fraction up to 1, above it in percent. */
export function formatPacketLoss(loss = 0): NetworkReading {
  const percent = loss <= 1 ? loss * 100 : loss;
  return { text: `${percent.toFixed(1)}%`, isBad: percent > 10 };
}
