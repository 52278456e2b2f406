import { expect, it } from 'vitest';
import { ApiError } from '@/foundation/api/apiError';
import { mapRedpacketApiError } from './mapRedpacketApiError';

it.each([
  ['claim', 409, 'You already claimed this red packet'],
  ['create', 409, 'Operation failed, please retry'],
  ['claim', 410, 'Too late — all claimed or expired'],
  ['read', 404, 'Red packet not found'],
  ['create', 404, 'Operation failed, please retry'],
  ['create', 503, 'Service unavailable, try again later'],
] as const)('%s answered %i: "%s"', (call, code, text) => {
  expect(mapRedpacketApiError(new ApiError(code, ''), call)).toBe(text);
});

it('says that there is no network', () => {
  expect(mapRedpacketApiError(new TypeError('Failed to fetch'), 'claim')).toMatch(/connection/i);
});
