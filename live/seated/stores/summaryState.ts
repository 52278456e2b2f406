import { useStore } from '@/foundation/flow/store';
import { liveStates } from '@/platform/liveRooms/liveStates';

/** What a live has come to so far, and at its end. */
export const useLiveSummaryState = (liveID: string | null | undefined) =>
  useStore(liveStates.LiveSummaryStore.of(liveID));
