import { parseEther } from 'viem';
import { contracts } from '@/local/chain/contracts';
import { faucet } from '@/local/chain/localChain';
import { createPayer } from '@/local/chain/payer';
import { giveRedpackets } from '@/local/seed/redpackets';
import { HARBOR } from '@/local/seed/wallets';
import { openTestWallet } from '@/local/wallet/testWallet';
import type { LocalContext } from '@/local/service';

export const LONG_NAME = 'Maximiliana Wolkenstein-Featherstonehaugh von und zu Ostwall';
export const LONG_GROUP = 'Everybody who has ever taken the last ferry home on a Sunday';

/** Gives Maya data that test the layout: names of 60 letters, and more unread messages than the badge counts. */
export async function fillWorld(context: LocalContext): Promise<void> {
  const { accounts, im } = context;
  const maya = accounts.byEmail('maya@vorna.local')?.imUserId ?? '';
  const long = accounts.create({
    name: LONG_NAME,
    description:
      'Always on the way somewhere, mostly by train, sometimes on foot, never in a hurry',
  });
  im.people.requestFriend(long.imUserId, maya);
  const memberList = [{ userID: maya }];
  im.groups.create(long.imUserId, { name: LONG_GROUP, type: 'Public', memberList });
  for (let at = 0; at < 120; at += 1) {
    im.sendText(
      long.imUserId,
      maya,
      'I could go on about this for hours, and you know that I will',
    );
  }
  await giveRedpackets(context);
}

/** An amount of twenty digits. */
export async function makeMayaRich({ store, chains, settings }: LocalContext): Promise<void> {
  const harbor = (await chains.open()).get(HARBOR);
  if (!harbor) return;
  await createPayer(store, harbor, faucet).pay({
    reference: 'a fortune',
    to: openTestWallet(settings.dataFolder).accountOf('maya').address,
    amount: parseEther('12345678901234567890'),
    token: contracts.vorna,
    isMinted: true,
  });
  await harbor.settled();
}
