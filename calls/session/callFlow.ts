import type { Phrase, PlainTextKey } from '@/foundation/i18n/texts';

export type LiveKitCallPhase = 'preparing' | 'ringing' | 'connecting' | 'active' | 'ended';
export type CallEnding = 'rejected' | 'cancelled' | 'timeout' | 'ended' | 'busy';

export interface CallState {
  phase: LiveKitCallPhase;
  isIncoming: boolean;
}

export type CallEvent =
  | { type: 'rings' }
  /** The other person has accepted. */
  | { type: 'answered' }
  /** The user has accepted. */
  | { type: 'accept' }
  /** The server has answered with the access to the room. */
  | { type: 'admitted' }
  /** The server says so, by itself or when it was asked. */
  | { type: 'over'; how: CallEnding; wasAsked: boolean }
  | { type: 'hangUp' }
  /** The call has ended before the other person had to know of it. */
  | { type: 'stopped'; text?: Phrase }
  /** The user can't take the call: without a microphone it counts as declined. */
  | { type: 'refused'; text: Phrase }
  /** The call has failed, as when the other person is gone: the server may not know it yet. */
  | { type: 'failed'; text: Phrase };

/** The requests that end a call on the server, tried one after another. */
export type Farewell = readonly ('cancel' | 'reject' | 'end')[];

export interface CallStep {
  phase: LiveKitCallPhase;
  /** The text for the user at the end. */
  told?: Phrase;
  farewell?: Farewell;
}

const ASKED: Record<'caller' | 'callee', Record<CallEnding, PlainTextKey>> = {
  caller: {
    rejected: 'call.rejected',
    timeout: 'call.noAnswer',
    cancelled: 'call.canceled',
    ended: 'call.overEnded',
    busy: 'call.overBusy',
  },
  callee: {
    rejected: 'call.overRejected',
    timeout: 'call.timedOut',
    cancelled: 'call.canceledByPeer',
    ended: 'call.overEnded',
    busy: 'call.overBusy',
  },
};
const TOLD: Record<CallEnding, PlainTextKey> = {
  rejected: 'call.rejected',
  timeout: 'call.noAnswer',
  cancelled: 'call.canceled',
  ended: 'call.hangup',
  busy: 'call.hangup',
};

function farewellOf({ phase, isIncoming }: CallState): Farewell {
  if (phase === 'ringing') {
    return isIncoming ? ['reject', 'cancel', 'end'] : ['cancel', 'cancel', 'end'];
  }
  return ['end', 'cancel', 'end'];
}

/** The next state of a call; null for an event that comes too late or twice. */
export function nextCallStep(call: CallState, event: CallEvent): CallStep | null {
  const { phase, isIncoming } = call;
  const isEarly = phase === 'preparing' || phase === 'ringing';
  if (phase === 'ended') return null;
  switch (event.type) {
    case 'rings':
      return phase === 'preparing' ? { phase: 'ringing' } : null;
    case 'answered':
      return isEarly && !isIncoming ? { phase: 'connecting' } : null;
    case 'accept':
      return isEarly && isIncoming ? { phase: 'connecting' } : null;
    case 'admitted':
      return phase === 'connecting' ? { phase: 'active' } : null;
    case 'over': {
      const { how, wasAsked } = event;
      if (wasAsked) {
        // The server is asked only while it rings.
        return phase === 'ringing'
          ? { phase: 'ended', told: ASKED[isIncoming ? 'callee' : 'caller'][how] }
          : null;
      }
      const isPeerGone = isIncoming && how === 'cancelled';
      return { phase: 'ended', told: isPeerGone ? 'call.canceledByPeer' : TOLD[how] };
    }
    case 'stopped':
      return { phase: 'ended', told: event.text };
    case 'refused':
      return {
        phase: 'ended',
        told: event.text,
        farewell: farewellOf({ phase: 'ringing', isIncoming }),
      };
    case 'hangUp':
      return { phase: 'ended', farewell: farewellOf(call) };
    case 'failed':
      return { phase: 'ended', told: event.text, farewell: farewellOf(call) };
  }
}
