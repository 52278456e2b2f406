import { queryOptions } from '@tanstack/react-query';
import { checkVornaIdAvailability } from '@/foundation/api/userCentre';
import type { PlainTextKey } from '@/foundation/i18n/texts';
import { accessToken } from '@/foundation/session/accessToken';

const DAY_MS = 86_400_000;

export const typedVornaId = (text: string): string => text.replace(/\s/g, '').toLowerCase();

export function validateVornaIdInput(text: string): PlainTextKey | null {
  const id = text.trim().toLowerCase();
  if (!id) return 'userProfile.vornaIdRequired';
  return /^[a-z][a-z0-9_]{5,19}$/.test(id) ? null : 'userProfile.vornaIdFormatInvalid';
}

/** Whole days until the public id can change again; 0 when it can. */
export function daysUntilVornaIdChange(from: string | null | undefined, now: number): number {
  const wait = Date.parse(from ?? '') - now;
  return wait > 0 ? Math.ceil(wait / DAY_MS) : 0;
}

export const availabilityQuery = (vornaId: string) =>
  queryOptions({
    queryKey: ['vornaId', vornaId, 'availability'],
    queryFn: () => checkVornaIdAvailability(vornaId, accessToken()),
    retry: false,
  });
