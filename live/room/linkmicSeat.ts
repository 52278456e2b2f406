import { ApiError } from '@/foundation/api/apiError';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import {
  applyLiveLinkmic,
  getMyLiveLinkmicApply,
  leaveLiveLinkmic,
  markLiveLinkmicConnected,
} from '@/foundation/api/live/linkmic';
import { createStore } from '@/foundation/flow/store';
import { waitUntil } from '@/foundation/flow/waitUntil';
import { startPolling } from './startPolling';

const APPLY_POLL_MS = 2500;

/** A viewer's way to the stage and back. */
export type Seat =
  | { at: 'none' }
  | { at: 'asking' }
  | { at: 'waiting' }
  | { at: 'stage'; linkId: string; isConnected: boolean }
  | { at: 'leaving'; linkId: string };

export type SeatNews = 'applied' | 'refused' | 'seated' | 'connected' | 'left' | 'takenOff';

/** Status codes that mean that the seat is gone already, which counts as left. */
const GONE = [404, 409, 410];
/** The states of a request that leads to the stage no more. */
const OVER = ['rejected', 'expired', 'cancelled'];

export function createLinkmicSeat(sessionId: string, onNews: (news: SeatNews) => void) {
  const state = createStore<Seat>({ at: 'none' });
  let stopAsking: (() => void) | undefined;
  let isOver = false;

  const wait = () => {
    state.set({ at: 'waiting' });
    stopAsking = startPolling(
      () => getMyLiveLinkmicApply(sessionId),
      ({ apply }) => {
        if (!apply) return;
        if (apply.status === 'approved' && apply.linkId) {
          stopAsking?.();
          state.set({ at: 'stage', linkId: apply.linkId, isConnected: false });
          onNews('seated');
        } else if (OVER.includes(apply.status)) {
          stopAsking?.();
          state.set({ at: 'none' });
          onNews('refused');
        }
      },
      APPLY_POLL_MS,
    );
  };

  return {
    state,
    /** Settles once the user has gone on from where they are now: a request is answered, a place on stage given up. */
    whenMovedOn() {
      const { at } = state.get();
      return waitUntil(() => state.get().at !== at || undefined, state.subscribe);
    },
    /** Fails with the service's message. */
    async applyForLinkmic(): Promise<void> {
      if (state.get().at !== 'none') return;
      state.set({ at: 'asking' });
      try {
        // The host would wait in vain for somebody who has been told that it failed.
        await confirmedChange<unknown>(
          () => applyLiveLinkmic(sessionId),
          async () => {
            const { apply } = await getMyLiveLinkmicApply(sessionId);
            return apply && !OVER.includes(apply.status) ? apply : undefined;
          },
        );
      } catch (error) {
        state.set({ at: 'none' });
        throw error;
      }
      if (isOver) return;
      wait();
      onNews('applied');
    },
    /** The guest's camera is on air; told once for each turn on stage. */
    handleGuestPublished() {
      const seat = state.get();
      if (seat.at !== 'stage' || seat.isConnected) return;
      state.set({ ...seat, isConnected: true });
      markLiveLinkmicConnected(seat.linkId).catch(() => undefined);
      onNews('connected');
    },
    async leaveLinkmicSeat(): Promise<void> {
      const seat = state.get();
      if (seat.at !== 'stage') return;
      const leaving: Seat = { at: 'leaving', linkId: seat.linkId };
      state.set(leaving);
      // The room may take the seat before the answer comes, or without one.
      const isLeft = () => isOver || state.get() !== leaving;
      try {
        await leaveLiveLinkmic(seat.linkId);
      } catch (error) {
        if (isLeft()) return;
        if (!(error instanceof ApiError && GONE.includes(error.code))) {
          state.set(seat);
          throw error;
        }
      }
      if (isLeft()) return;
      state.set({ at: 'none' });
      onNews('left');
    },
    /** The room says that this phone may no longer publish. */
    handleDemoted() {
      const { at } = state.get();
      if (at !== 'stage' && at !== 'leaving') return;
      state.set({ at: 'none' });
      onNews(at === 'leaving' ? 'left' : 'takenOff');
    },
    end() {
      isOver = true;
      stopAsking?.();
      const seat = state.get();
      // Leaving the live gives up the seat on stage, too.
      if (seat.at === 'stage') leaveLiveLinkmic(seat.linkId).catch(() => undefined);
      state.set({ at: 'none' });
    },
  };
}
