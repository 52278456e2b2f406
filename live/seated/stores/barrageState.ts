import { flag, list } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { barrage, type Barrage } from './records';

const barrageStore = createLiveStore('BarrageStore', {
  /** The latest lines, tips of this phone among them. */
  messageList: list(barrage),
  allowSendMessage: flag(false),
});

/** A line for this phone alone. */
export type LocalTip = Omit<Barrage, 'sequence'> & { timestamp: number };

const operations = {
  sendTextMessage: operation<{ liveID: string; text: string }>('sendTextMessage', {
    needs: ['liveID', 'text'],
  }),
  appendLocalTip: operation<{ liveID: string; message: LocalTip }>('appendLocalTip', {
    needs: ['liveID', 'message'],
  }),
};

export const useBarrageState = (liveID: string | null | undefined) => ({
  ...useLiveStore(barrageStore, liveID),
  ...operations,
});
