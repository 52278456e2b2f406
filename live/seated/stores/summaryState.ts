import { useStore } from '@/foundation/flow/store';
import { liveSummaryStore } from '@/platform/liveRooms/liveStates';
import { createStateEvents } from './liveEvents';

const summaryEvents = createStateEvents(liveSummaryStore);

/** The numbers of a live, during it and at its end. */
export const useLiveSummaryState = (liveID: string | null | undefined) => ({
  ...useStore(liveSummaryStore.of(liveID)),
  addLiveSummaryListener: summaryEvents(liveID),
});
