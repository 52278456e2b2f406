import { serialQueue } from '@/foundation/flow/serialQueue';
import { beforeSignOut } from '@/foundation/session/beforeSignOut';
import { perAccount, whileSignedIn } from '@/foundation/session/perAccount';
import { alertFailure, attempt } from '@/foundation/ui/attempt';

const queuesNow = perAccount(() => ({ rules: serialQueue(), lists: serialQueue() }));

/**
 * Saves changes of one kind one after another, each based on the last accepted state, so that two quick changes both
 * count.
 */
export async function savePrivacyChange(
  kind: 'rules' | 'lists',
  change: () => Promise<void>,
): Promise<void> {
  const inTurn = queuesNow()?.[kind];
  if (!inTurn) return;
  const isHere = whileSignedIn();
  // A change that waited until after the sign-out must not be made for the next user.
  const save = () => inTurn(async () => (isHere() ? change() : undefined));
  await attempt(() => beforeSignOut(save, 'privacy.notSaved'), alertFailure('privacy.saveFailed'));
}
