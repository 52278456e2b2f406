import * as z from 'zod/mini';
import { useStore } from '@/foundation/flow/store';
import { battleStore } from '@/platform/liveRooms/liveStates';
import { id } from '@/foundation/schemas/schemas';
import { coHost } from '@/platform/liveRooms/records';
import { createLiveEvents } from './liveEvents';
import { operation } from './operation';

const answer = z.object({ battleID: id, host: coHost });
const battleEvents = createLiveEvents('BattleStore', {
  /** In the request `host` is the person who asks; in the other events the one who was asked. */
  onBattleRequestReceived: answer,
  onBattleRequestCancelled: answer,
  onBattleRequestAccepted: answer,
  onBattleRequestRejected: answer,
  onBattleRequestTimeout: answer,
  /** The final score, for everybody in the room. */
  onBattleEnded: z.object({ battleScore: z.record(z.string(), z.number()) }),
});

interface OfBattle {
  liveID: string;
  battleID: string;
}
const OF_BATTLE = ['liveID', 'battleID'] as const;

export const battleOperations = {
  /** Invites hosts of linked rooms to a battle. Returns the `battleID`; the battle begins when one of them accepts. */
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

/** Battles, in which hosts compete for the gifts and likes of their viewers. */
export const useBattleState = (liveID: string | null | undefined) => ({
  ...useStore(battleStore.of(liveID)),
  ...battleOperations,
  addBattleListener: battleEvents(liveID),
});
