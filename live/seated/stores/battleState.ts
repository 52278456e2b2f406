import * as z from 'zod/mini';
import { count, id } from '@/foundation/schemas/schemas';
import { listField, numberMapField, recordField } from './fields';
import { createLiveEvents, createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { coHost } from './records';

export const battleStore = createLiveStore('BattleStore', {
  /** The one that runs; `startTime` in milliseconds. */
  currentBattleInfo: recordField(z.object({ battleID: id, startTime: count })),
  /** The hosts who compete. */
  battleUsers: listField(coHost),
  /** By the hosts' user ids: a like counts one, a gift its coins. */
  battleScore: numberMapField(),
});

const answer = z.object({ battleID: id, host: coHost });
const battleEvents = createLiveEvents('BattleStore', {
  /** `host` has asked; in the others it is the one who was asked. */
  onBattleRequestReceived: answer,
  onBattleRequestCancelled: answer,
  onBattleRequestAccepted: answer,
  onBattleRequestRejected: answer,
  onBattleRequestTimeout: answer,
  /** Everybody in the room hears what it came to. */
  onBattleEnded: z.object({ battleScore: z.record(z.string(), z.number()) }),
});

interface OfBattle {
  liveID: string;
  battleID: string;
}
const OF_BATTLE = ['liveID', 'battleID'] as const;

export const battleOperations = {
  /** Of hosts whose rooms are linked with this one. Gives the `battleID`; it begins when one accepts. */
  requestBattle: operation<{ liveID: string; userIDList: readonly string[] }>('requestBattle', {
    needs: ['liveID', 'userIDList'],
  }),
  cancelBattleRequest: operation<OfBattle & { userIDList: readonly string[] }>(
    'cancelBattleRequest',
    { needs: [...OF_BATTLE, 'userIDList'] },
  ),
  acceptBattle: operation<OfBattle>('acceptBattle', { needs: OF_BATTLE }),
  rejectBattle: operation<OfBattle>('rejectBattle', { needs: OF_BATTLE }),
  exitBattle: operation<OfBattle>('exitBattle', { needs: OF_BATTLE }),
};

/** Hosts compete for what their viewers give them. */
export const useBattleState = (liveID: string | null | undefined) => ({
  ...useLiveStore(battleStore, liveID),
  ...battleOperations,
  addBattleListener: battleEvents(liveID),
});
