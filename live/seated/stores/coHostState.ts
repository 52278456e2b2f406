import * as z from 'zod/mini';
import { useStore } from '@/foundation/flow/store';
import { parseIfJson } from '@/platform/liveRooms/fields';
import { coHostStore } from '@/platform/liveRooms/liveStates';
import { id } from '@/foundation/schemas/schemas';
import { coHost } from '@/platform/liveRooms/records';
import { createLiveEvents } from './liveEvents';
import { operation } from './operation';

export const CoHostLayoutTemplate = {
  HOST_STATIC_VOICE_6V6: 1,
  HOST_DYNAMIC_GRID: 600,
  HOST_DYNAMIC_1V6: 601,
} as const;

/** The codes of a request to another host, which fails when the rooms are linked or it was sent already. */
export const ConnectionCode = { UNKNOWN: -1, SUCCESS: 0, CONNECTING_OTHER_ROOM: 3 } as const;

/** Events carry people as records or as the JSON text of them. */
const written = z.transform(parseIfJson);

const coHostEvents = createLiveEvents('CoHostStore', {
  onCoHostRequestReceived: z.object({ inviter: z.pipe(written, coHost) }),
  onCoHostRequestAccepted: z.unknown(),
  onCoHostRequestRejected: z.unknown(),
  onCoHostRequestTimeout: z.object({ invitee: z.pipe(written, z.object({ userID: id })) }),
});

interface FromHost {
  liveID: string;
  fromHostLiveID: string;
}

const operations = {
  requestHostConnection: operation<{
    liveID: string;
    targetHostLiveID: string;
    layoutTemplate: number;
    /** In seconds. */
    timeout: number;
    extensionInfo: string;
  }>('requestHostConnection'),
  /** Without `targetHostLiveID`, the invitations to all hosts. */
  cancelHostConnection: operation<{ liveID: string; targetHostLiveID?: string }>(
    'cancelHostConnection',
  ),
  acceptHostConnection: operation<FromHost>('acceptHostConnection', { needs: ['fromHostLiveID'] }),
  rejectHostConnection: operation<FromHost>('rejectHostConnection', { needs: ['fromHostLiveID'] }),
  exitHostConnection: operation<{ liveID?: string }>('exitHostConnection'),
};

/** Links between the rooms of two hosts. */
export const useCoHostState = (liveID: string | null | undefined) => ({
  ...useStore(coHostStore.of(liveID)),
  ...operations,
  addCoHostListener: coHostEvents(liveID),
});
