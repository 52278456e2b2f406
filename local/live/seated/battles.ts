/*
 * Runs battles between linked rooms, from the request through the scores to the result. A battle
 * holds its open requests with their timers in "asked" and the rooms taking part in "scores",
 * while each of those rooms points back to it through "room.battle"; these have to change
 * together. Hosts act through the operations, and a room that loses its links goes through "part".
 * An accepted, declined, cancelled or expired request is closed by the same helper, so its outcome
 * is told once.
 */
import { randomUUID } from 'node:crypto';
import { z } from 'zod';
import { refuseOperation } from './refuseOperation';
import { id, operation, timeoutSeconds, type Operation } from './operation';
import type { Battle, SeatedRoom } from './records';
import type { SeatedRooms } from './rooms';
import { battleState, type Views } from './views';

const rivals = z.array(id).min(1).max(10);
const ofBattle = z.object({ battleID: id });

/** Hosts whose rooms are linked compete for what their viewers give them. */
export function createBattles(
  rooms: SeatedRooms,
  views: Views,
): { part(room: SeatedRoom): void; operations: Record<string, Operation> } {
  const news = (room: SeatedRoom, event: string, payload: Record<string, unknown>) => ({
    ...{ store: 'BattleStore', roomID: room.id },
    ...{ event, payload },
  });
  // The news goes to the host of "room", but describes the host of "about", the other side of the
  // request.
  const tellHost = (room: SeatedRoom, event: string, { id: battleID }: Battle, about: SeatedRoom) =>
    rooms.send(room.host, news(room, event, { battleID, host: views.hostOf(about) }));
  // True just for the first caller to close the request. A timeout and an answer that come close
  // together therefore cannot both take effect.
  const withdraw = (battle: Battle, room: SeatedRoom): boolean => {
    clearTimeout(battle.asked.get(room));
    return battle.asked.delete(room);
  };

  /** Takes a room out of a battle; if that had begun, everybody in the room gets the result. */
  function take(room: SeatedRoom, battle: Battle, result: Record<string, unknown>) {
    // Frees the room for another battle. The caller works out the result beforehand and takes care
    // of "scores".
    room.battle = undefined;
    rooms.scheduleUpdate(room);
    if (battle.startedAt) rooms.broadcast(room, news(room, 'onBattleEnded', result));
  }
  function end(battle: Battle) {
    // Open requests go first, so that no timer is left running for a battle that is over.
    for (const room of [...battle.asked.keys()]) cancel(battle, room);
    // Worked out once, before any room is taken out, so all of them get the same result.
    const result = battleState(battle, views);
    for (const room of battle.scores.keys()) take(room, battle, result);
  }
  function cancel(battle: Battle, room: SeatedRoom) {
    if (withdraw(battle, room)) tellHost(room, 'onBattleRequestCancelled', battle, battle.from);
  }
  // Without this, a requester whom everybody declined would keep "room.battle" and be refused as
  // "inBattle" from then on. With two rooms asked, the first refusal leaves one request open and
  // the second ends the battle.
  const endUnanswered = (battle: Battle) => {
    if (!battle.startedAt && battle.asked.size === 0) end(battle);
  };
  function decline(battle: Battle, room: SeatedRoom, event: string) {
    if (!withdraw(battle, room)) return;
    tellHost(battle.from, event, battle, room);
    endUnanswered(battle);
  }
  function leave(room: SeatedRoom) {
    const { battle } = room;
    if (!battle) return;
    // A single room has nobody to compete with.
    if (battle.scores.size <= 2) return end(battle);
    // Taken while the leaving room still has its score. With three rooms, the other two play on.
    const result = battleState(battle, views);
    battle.scores.delete(room);
    take(room, battle, result);
    for (const other of battle.scores.keys()) rooms.scheduleUpdate(other);
  }

  // Requests are found through the links, so "part" has to run before the links of the room are
  // cleared. The set is needed because several linked rooms may share one battle.
  const askedFor = (room: SeatedRoom) =>
    new Set([...room.linked].flatMap(({ battle }) => (battle?.asked.has(room) ? [battle] : [])));
  const requestFor = (room: SeatedRoom, battleID: string) =>
    [...askedFor(room)].find((battle) => battle.id === battleID) ?? refuseOperation('notAsked');
  const ownBattle = (room: SeatedRoom, battleID: string) =>
    room.battle?.id === battleID ? room.battle : refuseOperation('notAsked');

  const operations: Record<string, Operation> = {
    requestBattle: operation(
      z.object({ userIDList: rivals, timeout: timeoutSeconds }),
      (host, { userIDList, timeout }) => {
        const from = rooms.ownRoomOf(host);
        const asked = [...from.linked].filter((room) => userIDList.includes(room.host));
        // Comparing with the set lets an ID be named twice: a, a, b makes two, and two linked
        // rooms are enough. An ID without a linked room makes the count fall short.
        if (asked.length < new Set(userIDList).size) refuseOperation('notLinked');
        if ([from, ...asked].some((room) => room.battle)) refuseOperation('inBattle');
        const battle: Battle = {
          id: randomUUID(),
          from,
          scores: new Map([[from, 0]]),
          asked: new Map(),
        };
        // The requester is bound at once and cannot ask for a second battle while waiting; the
        // rooms asked are bound when they accept.
        from.battle = battle;
        for (const room of asked) {
          const giveUp = () => decline(battle, room, 'onBattleRequestTimeout');
          battle.asked.set(room, setTimeout(giveUp, timeout * 1000));
          tellHost(room, 'onBattleRequestReceived', battle, from);
        }
        return { battleID: battle.id };
      },
    ),
    cancelBattleRequest: operation(
      ofBattle.extend({ userIDList: rivals }),
      (host, { battleID, userIDList }) => {
        const own = rooms.ownRoomOf(host);
        const battle = ownBattle(own, battleID);
        if (battle.from !== own) refuseOperation('notYours');
        for (const room of [...battle.asked.keys()]) {
          if (userIDList.includes(room.host)) cancel(battle, room);
        }
        endUnanswered(battle);
      },
    ),
    /** The battle begins with the first host who accepts. */
    acceptBattle: operation(ofBattle, (host, { battleID }) => {
      const own = rooms.ownRoomOf(host);
      const battle = requestFor(own, battleID);
      // The host may have entered another battle since being asked. The request stays open in that
      // case, as it is withdrawn further down.
      if (own.battle) refuseOperation('inBattle');
      withdraw(battle, own);
      // A later host who accepts joins the running battle with 0 points and leaves its start as it
      // was.
      battle.startedAt ??= Date.now();
      battle.scores.set(own, 0);
      own.battle = battle;
      for (const room of battle.scores.keys()) rooms.scheduleUpdate(room);
      tellHost(battle.from, 'onBattleRequestAccepted', battle, own);
    }),
    rejectBattle: operation(ofBattle, (host, { battleID }) => {
      const own = rooms.ownRoomOf(host);
      decline(requestFor(own, battleID), own, 'onBattleRequestRejected');
    }),
    exitBattle: operation(ofBattle, (host, { battleID }) => {
      const own = rooms.ownRoomOf(host);
      ownBattle(own, battleID);
      leave(own);
    }),
  };
  return {
    operations,
    /** Takes a room that is no longer linked out of its battle, and declines open requests. */
    part(room) {
      // Requests to this room are answered first, then its own battle is left, which also ends one
      // that is still waiting for answers.
      for (const battle of askedFor(room)) decline(battle, room, 'onBattleRequestRejected');
      leave(room);
    },
  };
}
