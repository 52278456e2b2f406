/** The effect of lifting the finger, by its position. */
export type Intent = 'send' | 'cancel';

export type Hold =
  | { phase: 'rest' }
  /** The finger is down, but it may be only a tap. */
  | { phase: 'pressed' }
  /** The microphone is being opened. */
  | { phase: 'starting'; intent: Intent }
  | { phase: 'recording'; intent: Intent; position: number };

export type HoldEvent =
  | { type: 'press' | 'held' | 'release' | 'leave' | 'started' | 'notStarted' }
  | { type: 'aim'; intent: Intent }
  /** Milliseconds. */
  | { type: 'progress'; position: number };

/** The command to the recorder. */
export type HoldOrder = 'start' | 'send' | 'sendAtLimit' | 'discard';

const LONGEST_MS = 60_000;
const REST = { phase: 'rest' } as const;

/** The next state of a hold, and a command to the recorder. Events after the end of a hold do nothing. */
export function nextHold(hold: Hold, event: HoldEvent): [Hold, HoldOrder?] {
  switch (event.type) {
    case 'press':
      return hold.phase === 'rest' ? [{ phase: 'pressed' }] : [hold];
    case 'held':
      return hold.phase === 'pressed' ? [{ phase: 'starting', intent: 'send' }, 'start'] : [hold];
    case 'started':
      return hold.phase === 'starting'
        ? [{ phase: 'recording', intent: hold.intent, position: 0 }]
        : [hold];
    case 'notStarted':
      return hold.phase === 'starting' ? [REST] : [hold];
    case 'aim':
      return 'intent' in hold && hold.intent !== event.intent
        ? [{ ...hold, intent: event.intent }]
        : [hold];
    case 'progress':
      if (hold.phase !== 'recording') return [hold];
      if (event.position >= LONGEST_MS) return [REST, 'sendAtLimit'];
      return [{ ...hold, position: event.position }];
    case 'release':
      if (hold.phase !== 'recording') return [REST];
      return [REST, hold.intent === 'send' ? 'send' : 'discard'];
    case 'leave':
      return hold.phase === 'recording' ? [REST, 'discard'] : [REST];
  }
}
