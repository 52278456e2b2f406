import { expect, it } from 'vitest';
import { ApiError } from '@/foundation/api/apiError';
import { mapRedpacketApiError } from './mapRedpacketApiError';

it.each([
  ['opening', 409, 'You already claimed this red packet'],
  ['giving', 409, 'Operation failed, please retry'],
  ['opening', 410, 'Too late — all claimed or expired'],
  ['opening', 404, 'Red packet not found'],
  ['giving', 404, 'Operation failed, please retry'],
  ['giving', 503, 'Service unavailable, try again later'],
] as const)('%s answered %i: "%s"', (call, code, text) => {
  expect(mapRedpacketApiError(new ApiError(code, ''), call)).toBe(text);
});

it('says that there is no network', () => {
  expect(mapRedpacketApiError(new TypeError('Failed to fetch'), 'opening')).toMatch(/connection/i);
});
