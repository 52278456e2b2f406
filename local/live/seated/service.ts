import { z } from 'zod';
import { isMuted } from '@/local/accounts/accounts';
import { createRateLimit } from '@/local/api/rateLimit';
import type { Service } from '@/local/service';
import { accessMigration, createAccess } from './access';
import { createBattles } from './battles';
import { createLiveRoomsSocket } from './liveRoomsSocket';
import { createGifts } from './gifts';
import { createInvitations } from './invitations';
import { createCoHosts } from './coHosts';
import { createSeatedLives } from './lives';
import { operation } from './operation';
import { createSeatedRooms, END_REASON, roomIdOf } from './rooms';
import { createSeatOrder } from './seatOrder';
import { createSeats } from './seats';
import { createViews } from './views';

/** Live rooms with seats: who is there, who sits where, what they write, and which rooms are linked. */
export const seatedRooms: Service = {
  migrations: [accessMigration],
  register({ api }, context) {
    const { accounts } = context;
    const views = createViews(accounts);
    const door = createLiveRoomsSocket(context);
    const rooms = createSeatedRooms(context, views, door.send);
    const access = createAccess(context);
    access.register(api);
    rooms.onEnding(access.release);

    /** Limits messages and gifts together, since both show in the chat of a room. */
    const mayWrite = createRateLimit(10, 10_000);
    const lives = createSeatedLives(context, rooms, views, access, mayWrite);
    const seats = createSeats(context, rooms);
    const battles = createBattles(rooms, views);
    const stopListening = accounts.onChanged((account) => {
      const { imUserId, status } = account;
      const isActive = status === 'active';
      if (isActive && !isMuted(account)) return;
      const own = rooms.find(roomIdOf(imUserId));
      if (own) rooms.end(own, END_REASON.byModeration);
      if (isActive) return seats.silence(imUserId);
      rooms.leave(imUserId);
      door.dismiss(imUserId);
      if (status === 'deleted') access.forget(roomIdOf(imUserId));
    });
    door.open(api.server, {
      operations: {
        ...lives.operations,
        ...seats.operations,
        ...createSeatOrder(context, rooms),
        ...createInvitations(context, rooms, views),
        ...battles.operations,
        ...createCoHosts(context, rooms, views, battles.part),
        ...createGifts(context, rooms, views, door.languageOf, mayWrite),
        setLanguage: operation(
          z.object({ language: z.enum(['en', 'zh-Hans']) }),
          (user, { language }) => door.speak(user, language === 'en' ? 'en' : 'zh'),
        ),
      },
      onSignedOut: lives.leave,
      onCome(user, isReturn) {
        // In an app that was opened anew nobody is in a room; a host's live waits for them for a while.
        const isHosting = rooms.placeOf(user)?.host === user;
        if (!isReturn) (isHosting ? rooms.startAbsence : rooms.leave)(user);
        return { user: views.user(user), isInRoom: isReturn && rooms.endAbsence(user) };
      },
      onGone: rooms.startAbsence,
    });
    // Open lines would keep the services from closing.
    api.addHook('preClose', async () => {
      stopListening();
      await door.close();
      rooms.close();
    });
  },
};
