import { useStore } from '@/foundation/flow/store';
import { createAccountStore } from '@/foundation/session/perAccount';

const waiting = createAccountStore<readonly { row: string }[]>([]);

/** Whether an action of this row is still being sent to the chat service. */
export const useIsWaiting = (row: string): boolean =>
  useStore(waiting, (all) => all.some((one) => one.row === row));

/** Makes a change while its row says so, on whichever page it shows. */
export async function whileRowWaits(row: string, change: () => Promise<unknown>): Promise<void> {
  const own = { row };
  waiting.set((all) => [...all, own]);
  try {
    await change();
  } finally {
    waiting.set((all) => all.filter((one) => one !== own));
  }
}
