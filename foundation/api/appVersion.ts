/*
 * Asks the server, without a session token, whether there is an update for the given version code.
 */
import * as z from 'zod/mini';
import { flag } from '@/foundation/schemas/schemas';
import { api } from './client';

/**
 * A missing or wrongly typed text becomes undefined and doesn't fail the whole answer.
 */
const said = z.catch(z.optional(z.string()), undefined);
const updateInfo = z.object({
  hasUpdate: z.boolean(),
  version: said,
  forceUpdate: flag,
  changelog: said,
  downloadUrl: said,
});

export const checkAppUpdate = (query: { platform: string; currentVersionCode: number }) =>
  api.get('/api/app-version/check', {
    query,
    token: null,
    read: updateInfo,
    failed: 'failure.checkUpdate',
  });
