import * as z from 'zod/mini';
import { count, filledText } from '@/foundation/schemas/schemas';
import { deviceRecord, recordBy } from '@/foundation/storage/storedRecord';
import { sdkReturnOf } from './walletCallbackUrls';

const back = z.object({
  attempt: filledText,
  stage: z.optional(filledText),
  receivedAt: count,
});

/** How far OKX's connect pages have come, as their last return link has said. */
const record = deviceRecord('vorna_okx_connect_login_return', recordBy(back));

/** Takes a return link of OKX's connect pages; false for every other link. */
export function routeOkxSdkReturnDeepLink(url: string): boolean {
  const found = sdkReturnOf(url);
  if (!found) return false;
  record
    .write({ ...found, receivedAt: Date.now() })
    .catch((error: unknown) => console.warn('[wallet] return not kept:', String(error)));
  return true;
}

export const clearOkxConnectAttempt = (): Promise<void> => record.remove();
