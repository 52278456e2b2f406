/** Fails, and says so, while a payment that this wallet has signed can't reach the chain. */
type FinishEarlier = (from: string) => Promise<void>;
const kinds = new Set<FinishEarlier>();

/** For payments that are no transfers, such as a red packet's. */
export function registerOtherPayments(finish: FinishEarlier): () => void {
  kinds.add(finish);
  return () => void kinds.delete(finish);
}

/** Before a transfer is built: two payments from one wallet would take the same place on the chain. */
export async function finishOtherPayments(from: string): Promise<void> {
  for (const finish of kinds) await finish(from);
}
