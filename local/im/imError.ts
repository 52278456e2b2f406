/** A refusal that the client gets with its code. */
export class ImError extends Error {
  override name = 'ImError';
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

export const REFUSAL = {
  badRequest: 10004,
  notAllowed: 10007,
  groupNotFound: 10010,
  notMember: 10011,
  muted: 10017,
  messageNotFound: 20001,
  tooLate: 20016,
  blockedByPeer: 20007,
  notSignedIn: 70001,
  badSignature: 70009,
  expiredSignature: 70013,
  personNotFound: 70107,
  friendsOnly: 30515,
  requestsClosed: 30516,
  conversationNotFound: -100003,
} as const;

export function refuse(reason: keyof typeof REFUSAL, message: string): never {
  throw new ImError(REFUSAL[reason], message);
}
