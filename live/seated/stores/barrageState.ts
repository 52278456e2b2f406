import { flag, list } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { barrage } from './records';

const barrageStore = createLiveStore('BarrageStore', {
  /** The latest lines. */
  messageList: list(barrage),
  allowSendMessage: flag(false),
});

export const sendTextMessage = operation<{ liveID: string; text: string }>('sendTextMessage', {
  needs: ['liveID', 'text'],
});

export const useBarrageState = (liveID: string | null | undefined) =>
  useLiveStore(barrageStore, liveID);
