import { Refusal } from '@/local/api/answers';
import { LINE_CODE } from '@/platform/streams/frames';

/** A refusal that the client gets with its code. */
export class ImError extends Refusal {
  override name = 'ImError';
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(400, message, { code });
  }
}

export const REFUSAL = {
  failed: LINE_CODE.failed,
  badRequest: LINE_CODE.notUnderstood,
  notAllowed: 10007,
  groupNotFound: 10010,
  notMember: 10011,
  muted: 10017,
  tooOften: 10018,
  /** The person named in the request is no member; `notMember` is about the caller. */
  otherNotMember: 10019,
  groupIdTaken: 10021,
  messageNotFound: 20001,
  blockedByPeer: 20007,
  /** The receiver takes messages from friends only, or from nobody. */
  closedToSender: 20009,
  /** Muted everywhere; `muted` is about one group. */
  silenced: 20012,
  tooLate: 20016,
  notFriends: 30001,
  requestsClosed: 30014,
  badSignature: 70009,
  expiredSignature: 70013,
  personNotFound: 70107,
  conversationNotFound: -100003,
} as const;

export function refuse(reason: keyof typeof REFUSAL, message: string): never {
  throw new ImError(REFUSAL[reason], message);
}
