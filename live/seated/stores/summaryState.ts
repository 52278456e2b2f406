import { useStore } from '@/foundation/flow/store';
import { liveSummaryStore } from '@/platform/liveRooms/liveStates';

/** The numbers of a live, during it and at its end. */
export const useLiveSummaryState = (liveID: string | null | undefined) =>
  useStore(liveSummaryStore.of(liveID));
