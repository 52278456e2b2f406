/*
 * Serves the HTTP routes of lives, their stage and their replays, and keeps them moving in the
 * background. Routes for signed-in users check the account through gate, parse what input they
 * take with a zod form, and hand over to lives, audience, stage or replays. Without any request, a
 * timer advances lives, silences, replays and figures, and changes to accounts or sessions can end
 * a host's lives. Closing stops these sources first and then waits for a round that is still
 * running.
 */
import { z } from 'zod';
import { isMuted, type Account } from '@/local/accounts/accounts';
import { ok, Refusal } from '@/local/api/answers';
import { createRateLimit } from '@/local/api/rateLimit';
import { requirePicture } from '@/local/files/shownPictures';
import type { Service } from '@/local/service';
import { isoTime } from '@/local/api/isoTime';
import { createAudience } from './audience';
import { createLiveStats } from './liveStats';
import { createLiveRooms } from './liveRooms';
import { createLives } from './lives';
import { liveMigrations, type Replay } from './records';
import { createReplays } from './replays';
import { sharePage } from './sharePage';
import { createStage } from './stage';

/**
 * Trims before it measures, so spaces at the ends don't count, and a title of spaces alone is
 * empty and fails min(1).
 */
const text = (longest: number) => z.string().trim().max(longest);
const prepareForm = z.object({
  title: text(60).min(1),
  recordEnabled: z.boolean().default(false),
  coverUrl: z.url().max(2000).optional(),
});
/**
 * A query arrives as text, so "50" is turned into 50; 0 or 101 is refused instead of being cut to
 * the range.
 */
const listQuery = z.object({ limit: z.coerce.number().int().min(1).max(100).default(20) });
/**
 * The outer default stands in for a request without a body. It applies to undefined alone, so the
 * handlers turn null into undefined first.
 */
const beatForm = z
  .object({ firstFrame: z.boolean().default(false) })
  .default({ firstFrame: false });
const applyForm = z.object({ reason: text(200).default('') }).default({ reason: '' });
const decideForm = z.object({ decision: z.enum(['approve', 'reject']) });
const targetForm = z.object({ targetImUserId: text(64).min(1) });
const muteForm = targetForm.extend({ durationSec: z.number().int().min(1).default(600) });
const decisionForm = z.object({
  who: z.string(),
  status: z.enum(['processing', 'pending_audit', 'ready', 'failed', 'rejected', 'expired']),
  reason: z.string().optional(),
});

const ADVANCE_MS = 1000;

/**
 * What the id names depends on the route: a live under sessions, a replay under replays, a request
 * under applies.
 */
interface OfOne {
  Params: { id: string };
}

/** Lives with their chat, their stage and their replays. */
export const live: Service = {
  migrations: liveMigrations,
  register({ api }, context) {
    const { gate, accounts, deeds, settings } = context;
    const replays = createReplays(context);
    const rooms = createLiveRooms(context);
    const figures = createLiveStats(context, rooms);
    const lives = createLives(context, rooms, replays, figures);
    const audience = createAudience(context, rooms);
    const stage = createStage(context, rooms);
    // Both limits count by imUserId: 60 lives in an hour, and 20 requests for the stage in a
    // minute.
    const mayBegin = createRateLimit(60, 3_600_000);
    const mayApply = createRateLimit(20, 60_000);

    api.post('/api/live/sessions/prepare', (request) => {
      const host = gate.requireUnmutedAccount(request);
      const { title, recordEnabled, coverUrl = null } = prepareForm.parse(request.body);
      if (coverUrl) requirePicture(context.store, coverUrl);
      if (recordEnabled) context.files.requireFilmRoom(host.imUserId);
      // Asked last, so that a form or picture refused above doesn't use up one of the host's
      // lives.
      if (!mayBegin(host.imUserId)) throw new Refusal(429, 'Too many lives');
      return ok(lives.prepare(host, { title, coverUrl, isRecorded: recordEnabled }));
    });

    /** The handlers of `POST /api/live/sessions/:id/…`. */
    const paths = {
      'go-live': (account, id) => lives.begin(account, id),
      'join-token': (account, id) => lives.join(account, id),
      end: (account, id) => lives.end(account, id),
      heartbeat(account, id, body) {
        lives.beat(account, id);
        // Only a beat that reports the first frame records the deed; preparing a live or going
        // live doesn't do it here.
        if (beatForm.parse(body ?? undefined).firstFrame)
          deeds.recordDeed(account.imUserId, 'live', id);
        return {};
      },
      async mute(account, id, body) {
        const { targetImUserId, durationSec } = muteForm.parse(body);
        await audience.mute(account, id, targetImUserId, durationSec);
        return {};
      },
      async kick(account, id, body) {
        await audience.remove(account, id, targetForm.parse(body).targetImUserId);
        return {};
      },
      'linkmic/apply'(account, id, body) {
        if (!mayApply(account.imUserId)) throw new Refusal(429, 'Too many requests');
        return stage.apply(account, id, applyForm.parse(body ?? undefined).reason);
      },
    } satisfies Record<string, (account: Account, id: string, body: unknown) => unknown>;
    /** Muted accounts can neither go live nor ask to join on stage. */
    const spoken = ['go-live', 'linkmic/apply'];
    // One loop registers the whole table. The await takes plain results and promises alike, and
    // the account is checked before the handler runs, since arguments are evaluated first.
    for (const [path, answer] of Object.entries(paths)) {
      const allow = spoken.includes(path) ? gate.requireUnmutedAccount : gate.requireAccount;
      api.post<OfOne>(`/api/live/sessions/:id/${path}`, async (request) =>
        ok(await answer(allow(request), request.params.id, request.body)),
      );
    }

    api.get('/api/live/feed', (request) => {
      gate.requireAccount(request);
      return ok({ items: lives.feed(listQuery.parse(request.query).limit) });
    });
    api.get<OfOne>('/api/live/sessions/:id/mute-status', (request) =>
      ok(audience.standing(gate.requireAccount(request), request.params.id)),
    );
    api.get<OfOne>('/api/live/sessions/:id/viewers', (request) =>
      ok({ items: audience.list(gate.requireAccount(request), request.params.id) }),
    );

    api.get<OfOne>('/api/live/sessions/:id/linkmic/my-apply', (request) =>
      ok(stage.ownApply(gate.requireAccount(request), request.params.id)),
    );
    api.get<OfOne>('/api/live/sessions/:id/linkmic/applies', (request) =>
      ok({ items: stage.applies(gate.requireAccount(request), request.params.id) }),
    );
    api.get<OfOne>('/api/live/sessions/:id/linkmic', (request) => {
      gate.requireAccount(request);
      return ok({ items: stage.seats(request.params.id) });
    });
    api.post<OfOne>('/api/live/linkmic/applies/:id/decide', async (request) => {
      const host = gate.requireAccount(request);
      const { decision } = decideForm.parse(request.body);
      await stage.decide(host, request.params.id, decision === 'approve');
      return ok({});
    });
    for (const [path, act] of [
      ['connected', stage.connected],
      ['leave', stage.leave],
      ['kick', stage.takeOff],
    ] as const) {
      api.post<OfOne>(`/api/live/linkmic/:id/${path}`, async (request) => {
        await act(gate.requireAccount(request), request.params.id);
        return ok({});
      });
    }

    const pageOf = (id: string) =>
      `${settings.apiOrigin}/api/live/replays/${encodeURIComponent(id)}/share/view`;
    // The replay as one viewer gets it, with a playUrl only once it is ready. Two fields come from
    // the one status: recording is shown as processing with a pending audit, ready as ready and
    // approved, while failed and expired keep their names and the audit still reads pending.
    const describe = (replay: Replay, viewer: Account) => {
      const host = accounts.byId(replay.host);
      const { status, film } = replay;
      return {
        replayId: replay.id,
        title: replay.title,
        coverUrl: replay.coverUrl,
        durationSec: replay.durationSec,
        viewCount: replay.plays,
        createdAt: isoTime(replay.createdAt),
        expireAt: isoTime(replay.expireAt),
        status: status === 'recording' ? 'processing' : status,
        auditStatus:
          status === 'rejected' ? 'rejected' : status === 'ready' ? 'approved' : 'pending',
        auditReason: replay.reason,
        hostName: host?.name,
        anchorImUserId: host?.imUserId,
        isOwner: replay.host === viewer.id,
        playUrl: status === 'ready' && film ? `${settings.apiOrigin}/api/live/films/${film}` : null,
      };
    };
    api.get<OfOne>('/api/live/sessions/:id/replay', (request) => {
      const account = gate.requireAccount(request);
      const replay = replays.ofLive(request.params.id);
      // An absent replay gives undefined here, which differs from any account id, so it gets the
      // same answer as somebody else's replay.
      if (replay?.host !== account.id) throw new Refusal(404, 'not_found');
      return ok(describe(replay, account));
    });
    api.get('/api/live/replays', (request) => {
      const account = gate.requireAccount(request);
      const own = replays.ofHost(account, listQuery.parse(request.query).limit);
      return ok({ items: own.map((replay) => describe(replay, account)) });
    });
    api.get('/api/live/replays/ready', (request) => {
      const account = gate.requireAccount(request);
      const ready = replays.ready(listQuery.parse(request.query).limit);
      return ok({ items: ready.map((replay) => describe(replay, account)) });
    });
    api.get<OfOne>('/api/live/replays/:id', (request) => {
      const account = gate.requireAccount(request);
      return ok(describe(replays.open(request.params.id, account), account));
    });
    api.delete<OfOne>('/api/live/replays/:id', async (request) => {
      await replays.remove(replays.own(gate.requireAccount(request), request.params.id));
      return ok({ deleted: true });
    });
    api.post<OfOne>('/api/live/replays/:id/share', (request) =>
      ok({ shareUrl: pageOf(replays.own(gate.requireAccount(request), request.params.id).id) }),
    );
    // Works without an account, so that a shared link opens for anyone. If there is no shared
    // replay, a page still comes, with a notice and code 404.
    api.get<OfOne>('/api/live/replays/:id/share/view', (request, reply) => {
      const replay = replays.shared(request.params.id);
      const host = replay && accounts.byId(replay.host);
      // Only the start of the language list counts: "en,zh;q=0.9" gives the English page. Missing
      // headers become empty text, which means English and no phone.
      const { 'accept-language': languages = '', 'user-agent': device = '' } = request.headers;
      const page = sharePage(settings, replay && { ...replay, host: host?.name ?? '' }, {
        isChinese: languages.startsWith('zh'),
        isPhone: device.includes('Android'),
      });
      // The page needs just its inline style and a cover from any host; other sources, scripts
      // included, stay blocked.
      reply.header(
        'Content-Security-Policy',
        `default-src 'none'; img-src http: https:; style-src 'unsafe-inline'`,
      );
      return reply
        .code(replay ? 200 : 404)
        .type('text/html')
        .send(page);
    });
    // Players ask without a token: the name is what nobody can guess.
    api.get<{ Params: { film: string } }>('/api/live/films/:film', (request, reply) => {
      const { film } = request.params;
      // The pattern is checked first: 32 hex digits and one of two endings leave no room for a
      // path that leads out of the folder.
      if (!/^[0-9a-f]{32}\.(mp4|webm)$/.test(film) || !replays.isPlayable(film)) {
        return reply.code(404).send();
      }
      reply.header('Cross-Origin-Resource-Policy', 'cross-origin');
      reply.header('X-Content-Type-Options', 'nosniff');
      // With maxAge 0 a stored copy must be checked with the server before it is used again, and
      // that request passes isPlayable anew.
      return reply.sendFile(film, replays.folder, { immutable: false, maxAge: 0 });
    });

    // Without settings.control this route isn't registered at all.
    if (settings.control) {
      api.post('/control/replays', (request) => {
        const { who, status, reason = null } = decisionForm.parse(request.body);
        // The first match wins: an id, then an email address, then byVornaId.
        const host = accounts.byAnyId(who) ?? accounts.byEmail(who) ?? accounts.byVornaId(who);
        if (!host) throw new Refusal(404, `Nobody here is called "${who}"`);
        return replays.decide(host, status, reason);
      });
    }

    const logError = (error: unknown) => console.error('[live]', error);
    const stopListening = accounts.onChanged((account) => {
      if (account.status === 'active' && !isMuted(account)) return;
      // Only deleted accounts lose their replays, and only after their lives have ended; if ending
      // fails, forget isn't reached and the error is logged.
      const leave = async () => {
        await lives.endAllOf(account);
        if (account.status === 'deleted') await replays.forget(account);
      };
      leave().catch(logError);
    });
    const stopWaiting = gate.sessions.onAllEnded((host) => {
      lives.endAllOf(host).catch(logError);
    });
    lives.resume();
    replays.resume();
    rooms.resume().catch(logError);
    // The round that is running, or undefined between rounds.
    let advancing: Promise<void> | undefined;
    // The steps run one after another; an error skips the rest of this round, and a later tick
    // starts from the top.
    const advance = async () => {
      await lives.advance();
      await rooms.endSilences();
      await replays.advance();
      figures.keep();
    };
    // A tick during a running round does nothing: if a round takes 2.5 seconds, the ticks after
    // one and two seconds pass and the third starts a new round. The mark is cleared after errors
    // too, or no round would follow.
    const timer = setInterval(() => {
      advancing ??= advance()
        .catch(logError)
        .finally(() => (advancing = undefined));
    }, ADVANCE_MS);
    timer.unref();
    // The timer and listeners stop first, so that no new round begins. replays closes last,
    // because the round awaited before it may still be using replays.
    api.addHook('onClose', async () => {
      clearInterval(timer);
      stopListening();
      stopWaiting();
      rooms.close();
      figures.close();
      await advancing;
      await replays.close();
    });
  },
};
