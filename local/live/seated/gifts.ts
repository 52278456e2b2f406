/*
 * Offers the gift catalogue in two languages and hands gifts on to everybody in the room. A gift
 * passes a row of checks, then its coins are added to the room's total and to its battle points,
 * and finally each person gets the news in their own language.
 */
import { z } from 'zod';
import type { LocalContext } from '@/local/service';
import type { Language } from './liveRoomsSocket';
import { refuseOperation } from './refuseOperation';
import { id, nothing, operation, requireUnmuted, type Operation } from './operation';
import { OFFERED_GIFTS } from './offeredGifts';
import type { SeatedRooms } from './rooms';
import type { Views } from './views';

const MOST_AT_ONCE = 99;

/** Gifts from viewers to the host. Nobody pays: the coins are only counted. */
export function createGifts(
  { accounts, im, settings }: LocalContext,
  rooms: SeatedRooms,
  views: Views,
  languageOf: (user: string) => Language,
  mayWrite: (user: string) => boolean,
): Record<string, Operation> {
  const file = (name: string) => `${settings.apiOrigin}/pictures/gifts/${name}`;
  const offeredIn = (language: Language) =>
    OFFERED_GIFTS.map((kind) => ({
      categoryID: kind.id,
      name: kind.names[language],
      giftList: kind.gifts.map((gift) => ({
        giftID: gift.id,
        name: gift.names[language],
        coins: gift.coins,
        iconURL: file(`${gift.id}.svg`),
        resourceURL: gift.isAnimated ? file(`${gift.id}.svga`) : '',
      })),
    }));
  // Built once for both languages, since the offer does not change while the service runs.
  const offered = { en: offeredIn('en'), zh: offeredIn('zh') };
  const offeredTo = (user: string) => offered[languageOf(user)];
  const giftFor = (user: string, giftID: string) =>
    offeredTo(user)
      .flatMap(({ giftList }) => giftList)
      .find((gift) => gift.giftID === giftID);

  return {
    refreshUsableGifts: operation(nothing, (user) => {
      const { id: roomID } = rooms.roomOf(user);
      // The catalogue arrives as news of the store's state, not in the reply to the question.
      rooms.send(user, { store: 'GiftStore', roomID, state: { usableGifts: offeredTo(user) } });
    }),
    sendGift: operation(
      z.object({ giftID: id, count: z.number().int().min(1).max(MOST_AT_ONCE) }),
      (user, { giftID, count }) => {
        const room = rooms.roomOf(user);
        if (room.host === user) refuseOperation('ownRoom');
        if (room.silenced.has(user)) refuseOperation('silenced');
        requireUnmuted(accounts, user);
        if (im.people.hasBlocked(room.host, user)) refuseOperation('unwelcome');
        const given = giftFor(user, giftID) ?? refuseOperation('noSuchGift');
        // Asked last, so a gift refused for another reason never reaches this limit.
        if (!mayWrite(user)) refuseOperation('tooMuch');
        // The price comes from the catalogue and not from the phone: 3 gifts of 5 coins add 15
        // here, and the same 15 as battle points.
        room.giftCoins += given.coins * count;
        room.giftSenders.add(user);
        rooms.addBattlePoints(room, given.coins * count);
        rooms.scheduleUpdate(room);
        const sender = views.user(user);
        for (const person of room.people) {
          // Looked up anew for each person, because the name of the gift depends on the receiver's
          // language and not on the sender's.
          const payload = { gift: giftFor(person, giftID), sender, count };
          rooms.send(person, {
            ...{ store: 'GiftStore', roomID: room.id },
            ...{ event: 'onReceiveGift', payload },
          });
        }
      },
    ),
  };
}
