import * as z from 'zod/mini';
import { anyRecord, flag, transformed } from '@/foundation/schemas/schemas';
import { api, firstExistingPath } from '@/foundation/api/client';
import { asIdText, asNumber, asRecord, asText, isPresent } from '@/foundation/api/records';
import { apiError } from '@/foundation/api/apiError';

const VORNA_ID_CHECKS = ['/api/user/vorna-id/check', '/user-api/auth/vorna-id/check'];
const availability = z.object({
  available: flag,
  reason: z.catch(z.optional(z.string()), undefined),
});

export const checkVornaIdAvailability = (vornaId: string) =>
  firstExistingPath(VORNA_ID_CHECKS, (path) =>
    api.get(path, {
      query: { vornaId },
      read: availability,
      failed: 'failure.checkVornaId',
      tellsStatus: true,
    }),
  );

declare global {
  /** The last lookup of a Vorna ID, for the dialog that explains why a message has no receiver. */
  var __vornaImResolveDebug:
    | {
        vornaId: string;
        pathUsed: string;
        chosenField: string | null;
        chosenValue: string | null;
        candidates: { field: string; value: string }[];
      }
    | undefined;
}

/** Every id in an answer about one person, the likeliest first. */
const idsOfPerson = transformed(anyRecord, (data) =>
  Object.entries({ data, nested: asRecord(data.user ?? data.target) })
    .flatMap(([where, record]) =>
      ['imUserId', 'userID', 'userId', 'id'].map((name) => ({
        field: `${where}.${name}`,
        value: asIdText(record[name]),
      })),
    )
    .filter(({ value }) => value !== ''),
);

/** The chat id behind a public id; "" when nobody has it. Never fails. */
export async function resolveImUserIdByVornaId(vornaId: string): Promise<string> {
  globalThis.__vornaImResolveDebug = undefined;
  for (const path of VORNA_ID_CHECKS) {
    try {
      const call = {
        query: { vornaId },
        read: idsOfPerson,
        failed: 'failure.checkVornaId',
      } as const;
      const candidates = await api.get(path, call);
      const chosen = candidates[0];
      globalThis.__vornaImResolveDebug = {
        vornaId,
        pathUsed: path,
        chosenField: chosen?.field ?? null,
        chosenValue: chosen?.value ?? null,
        candidates,
      };
      if (chosen) return chosen.value;
    } catch (error) {
      console.warn('[api] public id not resolved at', path, error);
    }
  }
  return '';
}

export async function updateVornaId(vornaId: string) {
  const read = transformed(anyRecord, (data) => {
    const user = asRecord(data.user);
    const sent = [data.vornaId, data.userCode, user.vornaId, user.userCode].find(isPresent);
    return {
      vornaId: asIdText(sent ?? vornaId),
      modifyCount: asNumber(data.modifyCount) ?? null,
      nextModifyAvailableAt: asText(data.nextModifyAvailableAt) ?? null,
    };
  });
  const call = { read, failed: 'failure.updateVornaId' } as const;
  const changed = await api.patch('/api/user/vorna-id', { vornaId }, call);
  if (!changed.vornaId) throw apiError(500, 'failure.updateVornaIdIncomplete');
  return changed;
}
