import { isInForeground } from '@/platform/device/appState';
import { ChatError } from '@/platform/im/client/chatError';
import { ERROR_CODE } from '@/platform/im/constants';
import { runScannerSlice } from './runScannerSlice';
import { isOpenConversation } from './scannedPages';
import { createScannerSlots } from './scannerSlots';
import { openScannerTables } from './scannerTables';

const SCAN_NEXT_SLICE_DELAY_MS = 2000;
const SCAN_MAX_CONSECUTIVE_SLICES = 5;
/** Doubles from one look to the next: somebody may have deleted the card on another phone. */
const SCAN_DORMANT_RETRY_WHILE_FOREGROUND_MS = 60_000;
const LONGEST_PAUSE_MS = 3_600_000;
const SCAN_ERROR_BACKOFF_MS = [5000, 30_000, 60_000, 300_000];

/** "slice-continue" is the scanner's own timer. All others come from outside, and begin a new search. */
export type ScannerWakeReason =
  'fund-fast' | 'enter-conversation' | 'lifecycle' | 'im-reconnect' | 'slice-continue';

/** The open chat goes first, and there the card that was paid for just now. */
const OPEN_RANKS: Record<ScannerWakeReason, number> = {
  'fund-fast': 0,
  'enter-conversation': 1,
  lifecycle: 1,
  'im-reconnect': 2,
  'slice-continue': 2,
};
const rankOf = (conversationID: string, reason: ScannerWakeReason) =>
  isOpenConversation(conversationID) ? OPEN_RANKS[reason] : reason === 'fund-fast' ? 3 : 4;

/** The user isn't in that group any more. */
const LEFT: readonly number[] = [ERROR_CODE.GROUP_NOT_FOUND, ERROR_CODE.NOT_IN_GROUP];

interface ScannerRun {
  isRunning: boolean;
  /** Woken while it ran: it looks once more. */
  isDeferred: boolean;
  activeSliceCount: number;
  errorBackoffStep: number;
  timer?: ReturnType<typeof setTimeout>;
}

/** The pause before the next look at a chat that lacks a card. */
function pauseAfter({ activeSliceCount }: ScannerRun): number {
  const turn = activeSliceCount - SCAN_MAX_CONSECUTIVE_SLICES;
  if (turn < 0) return SCAN_NEXT_SLICE_DELAY_MS;
  return Math.min(SCAN_DORMANT_RETRY_WHILE_FOREGROUND_MS * 2 ** turn, LONGEST_PAUSE_MS);
}

/** Looks for the cards of red packets that were paid for, until their chats have them. */
export function createCardScanner(me: string, isHere: () => boolean) {
  const tables = openScannerTables(me, isHere);
  const { tasks, plans, tasksIn, save } = tables;
  const inSlot = createScannerSlots();
  const runs = new Map<string, ScannerRun>();

  const runOf = (conversationID: string): ScannerRun => {
    const fresh = { isRunning: false, isDeferred: false, activeSliceCount: 0, errorBackoffStep: 0 };
    const run = runs.get(conversationID) ?? fresh;
    runs.set(conversationID, run);
    return run;
  };

  /** What couldn't be read may be readable by now. */
  function reviveParseMissTasks(conversationID: string): void {
    const missed = tasksIn(conversationID).filter(({ state }) => state === 'parse-miss');
    if (missed.length > 0) plans.delete(conversationID);
    for (const task of missed) task.state = 'active-scan';
  }

  /** Gives the pause until the next look; none when there is nothing left to look for. */
  async function look(
    conversationID: string,
    reason: ScannerWakeReason,
  ): Promise<number | undefined> {
    const run = runOf(conversationID);
    try {
      const outcome = await inSlot(
        () => rankOf(conversationID, reason),
        () => runScannerSlice(tables, conversationID, reason === 'enter-conversation'),
      );
      run.errorBackoffStep = 0;
      if (outcome === 'found') return undefined;
      if (outcome === 'unpaid') return SCAN_DORMANT_RETRY_WHILE_FOREGROUND_MS;
      run.activeSliceCount += 1;
      return pauseAfter(run);
    } catch (error) {
      if (error instanceof ChatError && LEFT.includes(error.code)) {
        for (const { redpacketId } of tasksIn(conversationID)) tasks.delete(redpacketId);
        return undefined;
      }
      console.warn('[redpacket] no look for cards:', String(error));
      const step = Math.min(run.errorBackoffStep, SCAN_ERROR_BACKOFF_MS.length - 1);
      run.errorBackoffStep += 1;
      return SCAN_ERROR_BACKOFF_MS[step];
    }
  }

  /** Looks for what a chat lacks. Costs nothing where it lacks nothing. */
  async function wake(conversationID: string, reason: ScannerWakeReason): Promise<void> {
    await tables.loading;
    const isWorthIt = () => conversationID !== '' && tasksIn(conversationID).length > 0;
    const mayLook = () => isHere() && isInForeground() && isWorthIt();
    if (!mayLook()) return;
    const run = runOf(conversationID);
    if (run.isRunning) {
      run.isDeferred = true;
      return;
    }
    clearTimeout(run.timer);
    run.isRunning = true;
    if (reason !== 'slice-continue') {
      [run.activeSliceCount, run.errorBackoffStep] = [0, 0];
      reviveParseMissTasks(conversationID);
    }
    const pause = await look(conversationID, reason);
    await save();
    run.isRunning = false;
    if (run.isDeferred) {
      run.isDeferred = false;
      return wake(conversationID, 'lifecycle');
    }
    if (pause === undefined || !mayLook()) return;
    clearTimeout(run.timer);
    run.timer = setTimeout(() => void wake(conversationID, 'slice-continue'), pause);
  }

  return {
    ...tables,
    wake,

    /** In the background nothing is read. */
    rest: () => runs.forEach(({ timer }) => clearTimeout(timer)),
  };
}
export type CardScanner = ReturnType<typeof createCardScanner>;
