import { queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import { api } from '@/foundation/api/client';
import { flag } from '@/foundation/schemas/schemas';
import { liveKey } from './liveCalls';

const access = (roomId: string, what = '') =>
  `/api/live/rooms/${encodeURIComponent(roomId)}/access${what}`;
const ACCESS_FAILED = 'failure.liveAccess';

export const liveRoomAccessQuery = (roomId: string) =>
  queryOptions({
    queryKey: [...liveKey, 'access', roomId],
    queryFn: ({ signal }) =>
      api.get(access(roomId), {
        read: z.object({ required: flag }),
        signal,
        failed: ACCESS_FAILED,
      }),
  });
export const setLiveRoomAccess = (roomId: string, accessCode: string) =>
  api.put(access(roomId), { accessCode }, { failed: ACCESS_FAILED });
export const removeLiveRoomAccess = (roomId: string) =>
  api.delete(access(roomId), { failed: ACCESS_FAILED });
export const verifyLiveRoomAccess = (roomId: string, accessCode: string) =>
  api.post(
    access(roomId, '/verify'),
    { accessCode },
    { read: z.object({ verified: flag }), failed: ACCESS_FAILED },
  );
