import type { LocalContext } from '@/local/service';

const LONG_NAME = 'Maximiliana Wolkenstein-Featherstonehaugh von und zu Ostwall';

/** Gives Maya what stretches a screen: a name of 60 letters and more unread messages than are counted. */
export function fillWorld({ accounts, im }: LocalContext): void {
  const maya = accounts.byEmail('maya@vorna.local')?.imUserId ?? '';
  const long = accounts.create({
    name: LONG_NAME,
    description:
      'Always on the way somewhere, mostly by train, sometimes on foot, never in a hurry',
  });
  im.people.requestFriend(long.imUserId, maya);
  for (let at = 0; at < 120; at += 1) {
    im.sendText(
      long.imUserId,
      maya,
      'I could go on about this for hours, and you know that I will',
    );
  }
}
