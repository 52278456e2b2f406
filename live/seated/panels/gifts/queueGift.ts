export interface WaitingGift {
  url: string;
  giver: string;
}

/**
 * Adds a gift to the queue so that senders take turns; the first one is already playing. When there are too many, the
 * last ones are dropped.
 */
export function queueGift<Gift extends Pick<WaitingGift, 'giver'>>(
  waiting: readonly Gift[],
  next: Gift,
  most: number,
): Gift[] {
  const turns = new Map<string, number>();
  const turnOf = ({ giver }: Gift) => {
    const turn = turns.get(giver) ?? 0;
    turns.set(giver, turn + 1);
    return turn;
  };
  const all = [...waiting, next].map((gift) => ({ gift, turn: turnOf(gift) }));
  return all
    .sort((one, other) => one.turn - other.turn)
    .map(({ gift }) => gift)
    .slice(0, most);
}
