import * as z from 'zod/mini';
import { useStore } from '@/foundation/flow/store';
import { liveStates } from '@/platform/liveRooms/liveStates';
import { id } from '@/foundation/schemas/schemas';
import { coHost } from '@/platform/liveRooms/records';
import { createLiveEvents } from './liveEvents';
import { operation } from './operation';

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
  ...useStore(liveStates.BattleStore.of(liveID)),
  ...battleOperations,
  addBattleListener: battleEvents(liveID),
});
