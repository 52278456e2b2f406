import { z } from 'zod';
import { createRateLimit } from '@/local/api/rateLimit';
import { faultOfPicture } from '@/local/files/shownPictures';
import type { LocalContext } from '@/local/service';
import type { Access } from './access';
import { refuseOperation } from './refuseOperation';
import { aboutPerson, id, nothing, operation, requireUnmuted, type Operation } from './operation';
import { END_REASON, roomIdOf, type SeatedRooms } from './rooms';
import type { Views } from './views';

const LONGEST_NAME = 100;
const LONGEST_LINE = 500;
const LONGEST_DATA = 2000;
const MOST_LIKES = 500;

const title = z.string().trim().min(1).max(LONGEST_NAME);
const cover = z.string().max(2000);
const newLive = z.object({
  liveInfo: z.object({ liveID: id, liveName: title, coverURL: cover.default('') }),
});
const changedLive = z.object({ liveName: title.optional(), coverURL: cover.optional() });
const page = z.object({
  cursor: z.string().max(100).default(''),
  count: z.number().int().min(1).max(50).default(20),
});
const ownKind = z.object({ businessID: id, data: z.string().min(1).max(LONGEST_DATA) });
const line = z.object({ text: z.string().trim().min(1).max(LONGEST_LINE) });

/** Opens, joins, moderates and ends live rooms with seats; also their chat and likes. */
export function createSeatedLives(
  { accounts, store }: LocalContext,
  rooms: SeatedRooms,
  views: Views,
  access: Access,
  mayWrite: (user: string) => boolean,
): { leave(user: string): void; operations: Record<string, Operation> } {
  const mayOpen = createRateLimit(60, 3_600_000);
  const mayLike = createRateLimit(20, 10_000);
  let lines = 0;

  const coverOf = (url: string) => (faultOfPicture(store, url) ? '' : url);

  /** Leaves the room; when its host leaves, the live ends. */
  const leave = (user: string) => {
    const room = rooms.placeOf(user);
    if (room?.host === user) rooms.end(room, END_REASON.byHost);
    else rooms.leave(user);
  };

  /** The room for a user's message; refuses muted people, and too many messages. */
  function audienceOf(user: string) {
    const room = rooms.roomOf(user);
    if (room.silenced.has(user)) refuseOperation('silenced');
    requireUnmuted(accounts, user);
    if (!mayWrite(user)) refuseOperation('tooMuch');
    return room;
  }

  const operations: Record<string, Operation> = {
    createLive: operation(newLive, (host, { liveInfo: { liveID, liveName, coverURL } }) => {
      if (liveID !== roomIdOf(host)) refuseOperation('notYours');
      requireUnmuted(accounts, host);
      if (!mayOpen(host)) refuseOperation('tooMuch');
      const code = access.hashOf(liveID);
      const running = rooms.find(liveID);
      // Asked twice, as after a lost answer: ending this live for a new one would delete the new one's code.
      if (running && code !== undefined && running.code === code) return rooms.enter(running, host);
      const about = { name: liveName, coverURL: coverOf(coverURL), code };
      rooms.enter(rooms.open({ host, ...about }), host);
    }),
    joinLive: operation(z.object({ liveID: id }), (user, { liveID }) => {
      const room = rooms.find(liveID) ?? refuseOperation('roomGone');
      if (room.removed.has(user)) refuseOperation('removed');
      if (room.host !== user && !access.isOpenTo(room, user)) refuseOperation('private');
      const before = rooms.placeOf(user);
      // A host whose app has started anew may go elsewhere: without them their live would never end.
      if (before !== room && before?.host === user) rooms.end(before, END_REASON.byHost);
      rooms.enter(room, user);
    }),
    /** Sends new media tokens, after the connection for pictures and sound was lost for good. */
    admit: operation(nothing, rooms.admit),
    leaveLive: operation(nothing, leave),
    /** Succeeds also if the live has ended already. */
    endLive: operation(nothing, (host) => {
      const room = rooms.find(roomIdOf(host));
      if (room) rooms.end(room, END_REASON.byHost);
    }),
    /** The running lives, newest first; `cursor` is the creation time of the last one on the page before. */
    fetchLiveList: operation(page, (_user, { cursor, count }) => {
      const all = rooms.all();
      const start = cursor ? all.findIndex((room) => room.createTime < Number(cursor)) : 0;
      const shown = start < 0 ? [] : all.slice(start, start + count);
      const isLast = start < 0 || start + count >= all.length;
      return {
        liveList: shown.map(views.live),
        liveListCursor: isLast ? '' : String(shown.at(-1)?.createTime),
      };
    }),

    updateLiveInfo: operation(changedLive, (host, { liveName, coverURL }) => {
      const room = rooms.ownRoomOf(host);
      if (liveName !== undefined) room.name = liveName;
      if (coverURL !== undefined) room.coverURL = coverOf(coverURL);
      rooms.scheduleUpdate(room);
    }),
    fetchAudienceList: operation(nothing, rooms.sendAudience),
    setAdministrator: operation(aboutPerson, (host, { userID }) => {
      const room = rooms.ownRoomOf(host);
      if (userID === host || !room.people.has(userID)) refuseOperation('notHere');
      room.administrators.add(userID);
      rooms.scheduleUpdate(room);
    }),
    revokeAdministrator: operation(aboutPerson, (host, { userID }) => {
      const room = rooms.ownRoomOf(host);
      room.administrators.delete(userID);
      rooms.scheduleUpdate(room);
    }),
    kickUserOutOfRoom: operation(aboutPerson, (host, { userID }) => {
      const room = rooms.ruledRoomOf(host, userID);
      if (userID === host) refuseOperation('notYours');
      room.removed.add(userID);
      room.administrators.delete(userID);
      if (!room.people.has(userID)) return;
      const about = { store: 'LiveListStore', roomID: null };
      rooms.send(userID, { ...about, event: 'onKickedOutOfLive', payload: {} });
      rooms.leave(userID);
    }),
    disableSendMessage: operation(
      aboutPerson.extend({ isDisable: z.boolean() }),
      (host, { userID, isDisable }) => {
        const room = rooms.ruledRoomOf(host, userID);
        if (isDisable) room.silenced.add(userID);
        else room.silenced.delete(userID);
        const state = { allowSendMessage: !isDisable };
        if (room.people.has(userID)) {
          rooms.send(userID, { store: 'BarrageStore', roomID: room.id, state });
        }
      },
    ),

    sendTextMessage: operation(line, (user, { text }) => {
      const room = audienceOf(user);
      lines += 1;
      room.messages += 1;
      const messageID = `${room.createTime}-${lines}`;
      rooms.scheduleUpdate(room, {
        messageID,
        sequence: lines,
        sender: views.user(user),
        textContent: text,
      });
    }),
    /** Custom messages are no lines of the chat: phones that know the `businessID` act on them. */
    sendCustomMessage: operation(ownKind, (user, { businessID, data }) => {
      const room = audienceOf(user);
      rooms.broadcast(room, {
        store: 'BarrageStore',
        roomID: room.id,
        event: 'onReceiveCustomMessage',
        payload: { sender: views.user(user), businessID, data },
      });
    }),
    sendLike: operation(
      z.object({ count: z.number().int().min(1).max(MOST_LIKES) }),
      (user, { count }) => {
        const room = rooms.roomOf(user);
        if (!mayLike(user)) refuseOperation('tooMuch');
        room.likes += count;
        rooms.addBattlePoints(room, count);
        rooms.scheduleUpdate(room);
        rooms.broadcast(room, {
          store: 'LikeStore',
          roomID: room.id,
          event: 'onReceiveLikesMessage',
          payload: { sender: views.user(user) },
        });
      },
    ),
  };
  return { leave, operations };
}
