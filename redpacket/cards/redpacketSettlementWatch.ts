import { asRecord } from '@/foundation/api/records';
import { singleFlight } from '@/foundation/flow/singleFlight';
import { delay } from '@/foundation/flow/withTimeout';
import { t } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { queryClient } from '@/foundation/query/queryClient';
import { myId } from '@/foundation/session/perAccount';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { openedRedpacket } from '@/redpacket/opening/openedRedpacket';
import { formatRedpacketAmount } from '@/redpacket/rules/amounts';
import { awaitedShares, redpacketCardQuery } from './cardQuery';
import { walletKey } from '@/foundation/api/wallet/walletCalls';
import { redpacketKey } from '@/foundation/api/redpackets';

const WAITS_MS = [100, 150, 250, 400, 600, 900, 1200, 1800, 2500];
const LAST_WAIT_MS = 3500;
/** So long a service may take to list a claim. */
const UNLISTED_MS = 60_000;

const userNow = () => myId() ?? '';

/** Whether this red packet is on screen, which refreshes it anyway. */
function isOpen(redpacketId: string): boolean {
  const route = navigationRef.isReady() ? navigationRef.getCurrentRoute() : undefined;
  const isPage = route?.name === 'RedpacketDetail';
  return (
    openedRedpacket.get()?.card.redpacketId === redpacketId ||
    (isPage && asRecord(route.params).redpacketId === redpacketId)
  );
}

async function followShare(redpacketId: string): Promise<void> {
  const owner = userNow();
  const unlistedUntil = Date.now() + UNLISTED_MS;
  for (let turn = 0; ; turn += 1) {
    await delay(WAITS_MS[turn] ?? LAST_WAIT_MS);
    if (userNow() !== owner) return;
    const query = { ...redpacketCardQuery(redpacketId), staleTime: 0 };
    const packet = await queryClient.fetchQuery(query).catch(() => undefined);
    const claim = packet?.claims[0];
    const isUnlisted = packet !== null && !claim;
    if (claim?.status === 'pending' || (isUnlisted && Date.now() < unlistedUntil)) continue;
    if (userNow() !== owner || !claim) return;
    void queryClient.invalidateQueries({ queryKey: redpacketKey(redpacketId) });
    void queryClient.invalidateQueries({ queryKey: walletKey });
    if (isOpen(redpacketId)) return;
    if (claim.status === 'failed') {
      showToast({ type: 'error', text1: t('assets.redpacket.claimFailed') });
    } else {
      const text2 = `${formatRedpacketAmount(claim.amount)} ${packet?.symbol ?? ''}`;
      showToast({ type: 'success', text1: t('assets.redpacket.claimArrivedToast'), text2 });
    }
    return;
  }
}

/** Follows the user's share until the network has paid it out, whatever page is open meanwhile. */
export const startRedpacketSettlementWatch = singleFlight(
  (redpacketId: string): Promise<void> => {
    awaitedShares.add(redpacketId);
    return followShare(redpacketId).finally(() => awaitedShares.delete(redpacketId));
  },
  (redpacketId) => `${userNow()}:${redpacketId}`,
);
