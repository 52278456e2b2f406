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

/** Every id in an answer about one person, the likeliest first. */
const idsOfPerson = transformed(anyRecord, (data) =>
  [data, asRecord(data.user ?? data.target)]
    .flatMap((record) =>
      ['imUserId', 'userID', 'userId', 'id'].map((name) => asIdText(record[name])),
    )
    .filter(Boolean),
);

/** The chat id behind a public id; "" when nobody has it. Never fails. */
export async function resolveImUserIdByVornaId(vornaId: string): Promise<string> {
  for (const path of VORNA_ID_CHECKS) {
    try {
      const call = {
        query: { vornaId },
        read: idsOfPerson,
        failed: 'failure.checkVornaId',
      } as const;
      const [chosen] = await api.get(path, call);
      if (chosen) return chosen;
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
