import { createHash } from 'node:crypto';
import { z } from 'zod';
import { jwtVerify } from 'jose';
import { ALL_RIGHTS, type Presence, type Rooms } from './rooms';
import { adminToken, type ApiKey, joinToken } from './tokens';

/** Its clients get a fresh token from the server while they are in a room. */
const TOKEN_LIFE = '10m';
const LIMIT_MS = 10_000;

/** `sid` is another one each time that somebody joins. */
const participant = z.object({ identity: z.string(), sid: z.string().default('') });
const listAnswer = z.object({ participants: z.array(participant).default([]) });
const webhook = z.object({
  event: z.string(),
  room: z.object({ name: z.string() }).optional(),
  participant: participant.optional(),
});
const KINDS: Record<string, Presence['kind'] | undefined> = {
  participant_joined: 'came',
  participant_left: 'left',
};

/** Rooms on a LiveKit server of somebody's own, reached by its HTTP API. */
export function createLiveKitServer(wsUrl: string, key: ApiKey) {
  const listeners = new Set<(presence: Presence) => void>();
  /** The latest `sid` of each person in a room. */
  const comings = new Map<string, string>();
  const placeOf = (room: string, person: string) => JSON.stringify([room, person]);

  async function ask(question: string, room: string, about: object = {}): Promise<unknown> {
    const response = await fetch(
      `${wsUrl.replace(/^ws/, 'http').replace(/\/+$/, '')}/twirp/livekit.RoomService/${question}`,
      {
        method: 'POST',
        headers: {
          'Content-Type': 'application/json',
          Authorization: `Bearer ${await adminToken(room, key)}`,
        },
        body: JSON.stringify({ room, ...about }),
        signal: AbortSignal.timeout(LIMIT_MS),
      },
    );
    // The person has left or the room has ended already, as was wanted.
    if (response.status === 404) return {};
    if (!response.ok) throw new Error(`LiveKit ${question}: ${response.status}`);
    return response.json();
  }

  const service: Rooms = {
    admit: async (room, guest, rights = ALL_RIGHTS) => ({
      wsUrl,
      token: await joinToken(room, guest, rights, key, TOKEN_LIFE),
    }),
    async allow(room, { id: identity }, rights) {
      const { canPublish, sources, canSubscribe } = rights;
      const canPublishData = rights.canSendData === true;
      const canPublishSources = sources?.map((source) => source.toUpperCase());
      const permission = { canPublish, canPublishSources, canSubscribe, canPublishData };
      await ask('UpdateParticipant', room, { identity, permission });
    },
    async remove(room, identity) {
      await ask('RemoveParticipant', room, { identity });
    },
    async end(room) {
      await ask('DeleteRoom', room);
    },
    async people(room) {
      const { participants } = listAnswer.parse(await ask('ListParticipants', room));
      for (const { identity, sid } of participants) comings.set(placeOf(room, identity), sid);
      return participants.map(({ identity }) => identity);
    },
    watch(listener) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };

  return {
    service,
    /** Takes the reports (webhooks) of the server, which signs a digest of each. */
    async hear(report: string, signature: string) {
      const secret = new TextEncoder().encode(key.secret);
      const { payload } = await jwtVerify(signature, secret, { issuer: key.id });
      const digest = createHash('sha256').update(report).digest('base64');
      if (payload.sha256 !== digest) throw new Error('This report is not signed');
      const { event, room, participant } = webhook.parse(JSON.parse(report));
      const kind = KINDS[event];
      if (!kind || !room || !participant) return;
      const place = placeOf(room.name, participant.identity);
      if (kind === 'came') {
        comings.set(place, participant.sid);
      } else {
        // The end of a former connection may be reported after the person has joined again.
        if ((comings.get(place) ?? participant.sid) !== participant.sid) return;
        comings.delete(place);
      }
      for (const listener of listeners) {
        listener({ kind, room: room.name, person: participant.identity });
      }
    },
  };
}
