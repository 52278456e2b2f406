import { serialQueue } from '@/foundation/flow/serialQueue';
import { beforeSignOut } from '@/foundation/session/beforeSignOut';
import { perAccount, whileHere } from '@/foundation/session/perAccount';
import { alertFailure, attempt } from '@/foundation/ui/attempt';

const queuesNow = perAccount(() => ({ rules: serialQueue(), lists: serialQueue() }));

/** Those of a kind one after another, each on what was accepted last: two quick changes both hold. */
export async function savePrivacyChange(
  kind: 'rules' | 'lists',
  change: () => Promise<void>,
): Promise<void> {
  const inTurn = queuesNow()?.[kind];
  if (!inTurn) return;
  const isHere = whileHere();
  // What waited longer than its account must not be done for the next one.
  const save = () => inTurn(async () => (isHere() ? change() : undefined));
  await attempt(() => beforeSignOut(save, 'privacy.notSaved'), alertFailure('privacy.saveFailed'));
}
