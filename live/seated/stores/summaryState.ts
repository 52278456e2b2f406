import { recordField } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';
import { liveSummaryData } from './records';

const liveSummaryStore = createLiveStore('LiveSummaryStore', {
  summaryData: recordField(liveSummaryData),
});

/** What a live has come to so far, and at its end. */
export const useLiveSummaryState = (liveID: string | null | undefined) =>
  useLiveStore(liveSummaryStore, liveID);
