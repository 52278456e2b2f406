/*
 * Gives the assistant's calls their base address, failing with 503 when none is set, and
 * recognises web addresses.
 */
import { getChatApiBaseUrl } from '@/foundation/config/appConfig';
import { apiError } from '@/foundation/api/apiError';

export function serviceBase(): string {
  const base = getChatApiBaseUrl();
  if (!base) throw apiError(503, 'aiAssistant.errorUnavailable');
  return base;
}

export const isWebAddress = (address: string) => /^https?:\/\/[^\s/]/i.test(address);
