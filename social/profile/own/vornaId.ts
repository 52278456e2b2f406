import { queryOptions } from '@tanstack/react-query';
import { checkVornaIdAvailability } from '@/foundation/api/account/vornaId';
import type { PlainTextKey } from '@/foundation/i18n/texts';

const HOUR_MS = 3_600_000;
const DAY_MS = 24 * HOUR_MS;

export const normalizeVornaIdInput = (text: string): string =>
  text.replace(/\s/g, '').toLowerCase();

export function validateVornaIdInput(text: string): PlainTextKey | null {
  const id = text.trim().toLowerCase();
  if (!id) return 'userProfile.vornaIdRequired';
  return /^[a-z][a-z0-9_]{5,19}$/.test(id) ? null : 'userProfile.vornaIdFormatInvalid';
}

/** Whole days until the public id can change again; 0 when it can. */
export function vornaIdCooldownDays(from: string | null | undefined, now: number): number {
  const wait = Date.parse(from ?? '') - now;
  // A page that has been open for a while is a little behind the server: 30 days are not 31.
  return wait > 0 ? Math.max(1, Math.ceil((wait - HOUR_MS) / DAY_MS)) : 0;
}

export const vornaIdAvailabilityQuery = (vornaId: string) =>
  queryOptions({
    queryKey: ['vornaId', vornaId, 'availability'],
    queryFn: () => checkVornaIdAvailability(vornaId),
    retry: false,
  });
