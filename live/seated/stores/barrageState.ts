import { flag, list } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { barrage, type Barrage } from './records';

const barrageStore = createLiveStore('BarrageStore', {
  /** The latest lines. */
  messageList: list(barrage),
  allowSendMessage: flag(false),
});

export const sendTextMessage = operation<{ liveID: string; text: string }>('sendTextMessage', {
  needs: ['liveID', 'text'],
});

/** A line that only this device shows. */
export const appendLocalTip = operation<{ liveID: string; message: Barrage }>('appendLocalTip', {
  needs: ['liveID', 'message'],
});

/** For phones that know its kind; the chat leaves it out. */
export const sendCustomMessage = operation<{ liveID: string; businessID: string; data: string }>(
  'sendCustomMessage',
  { needs: ['liveID', 'businessID', 'data'] },
);

export const useBarrageState = (liveID: string | null | undefined) =>
  useLiveStore(barrageStore, liveID);
