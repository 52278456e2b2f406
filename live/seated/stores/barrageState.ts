import * as z from 'zod/mini';
import { useStore } from '@/foundation/flow/store';
import { barrageStore } from '@/platform/liveRooms/liveStates';
import { id, text } from '@/foundation/schemas/schemas';
import { liveUser, type Barrage } from '@/platform/liveRooms/records';
import { createLiveEvents } from './liveEvents';
import { operation } from './operation';

export const sendTextMessage = operation<{ liveID: string; text: string }>('sendTextMessage', {
  needs: ['liveID', 'text'],
});

/** Adds a line that only this device shows. */
export const appendLocalTip = operation<{ liveID: string; message: Barrage }>('appendLocalTip', {
  needs: ['liveID', 'message'],
});

/** Sends data to the apps in the room, which isn't shown in the chat. */
export const sendCustomMessage = operation<{ liveID: string; businessID: string; data: string }>(
  'sendCustomMessage',
  { needs: ['liveID', 'businessID', 'data'] },
);

const barrageEvents = createLiveEvents('BarrageStore', {
  onReceiveCustomMessage: z.object({ sender: liveUser, businessID: id, data: text }),
});

export const useBarrageState = (liveID: string | null | undefined) => ({
  ...useStore(barrageStore.of(liveID)),
  addBarrageListener: barrageEvents(liveID),
});
