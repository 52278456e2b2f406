import * as z from 'zod/mini';
import { id, text } from '@/foundation/schemas/schemas';
import { flagField, listField } from './fields';
import { createLiveEvents, createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { barrage, liveUser, type Barrage } from './records';

const barrageStore = createLiveStore('BarrageStore', {
  /** The latest lines. */
  messageList: listField(barrage),
  allowSendMessage: flagField(false),
});

export const sendTextMessage = operation<{ liveID: string; text: string }>('sendTextMessage', {
  needs: ['liveID', 'text'],
});

/** A line that only this device shows. */
export const appendLocalTip = operation<{ liveID: string; message: Barrage }>('appendLocalTip', {
  needs: ['liveID', 'message'],
});

/** For phones that know its kind; it is no line of the chat. */
export const sendCustomMessage = operation<{ liveID: string; businessID: string; data: string }>(
  'sendCustomMessage',
  { needs: ['liveID', 'businessID', 'data'] },
);

const barrageEvents = createLiveEvents('BarrageStore', {
  onReceiveCustomMessage: z.object({ sender: liveUser, businessID: id, data: text }),
});

export const useBarrageState = (liveID: string | null | undefined) => ({
  ...useLiveStore(barrageStore, liveID),
  addBarrageListener: barrageEvents(liveID),
});
