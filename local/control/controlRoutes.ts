/*
 * Registers the routes under /control/, which plan answers, shift the clock, end sessions, change
 * accounts and send cards or announcements. One hook runs ahead of the routes: it guards the
 * control routes and plays planned answers on other paths. Both sides share the list of plans, so
 * a test posts its plan first and then makes the request that is to meet it.
 */
import { setTimeout as delay } from 'node:timers/promises';
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { Refusal } from '@/local/api/answers';
import { onlyFromHere } from '@/local/api/fromHere';
import type { LocalContext } from '@/local/service';
import { TYPES } from '@/platform/im/constants';
import { setClockAhead } from './clock';
import { systemCards } from './systemCards';

/**
 * The path is compared exactly, without the query. A body counts only together with a status; with
 * a delay alone, the request goes on to its real route, just later.
 */
const answerForm = z.object({
  path: z.string().startsWith('/'),
  times: z.number().int().positive().default(1),
  delayMs: z.number().min(0).max(600_000).default(0),
  status: z.number().int().min(200).max(599).optional(),
  body: z.unknown().optional(),
  /** Never answer at all. */
  silent: z.boolean().default(false),
});
type PlannedAnswer = z.infer<typeof answerForm>;

const clockForm = z.object({ aheadMs: z.number().int() });
const endForm = z.object({
  kind: z
    .enum([
      TYPES.KICKED_OUT_MULT_ACCOUNT,
      TYPES.KICKED_OUT_MULT_DEVICE,
      TYPES.KICKED_OUT_USERSIG_EXPIRED,
      TYPES.KICKED_OUT_REST_API,
    ])
    .default(TYPES.KICKED_OUT_REST_API),
});
const statusForm = z.object({ status: z.enum(['active', 'inactive', 'suspended']) });
const noticeForm = z.object({
  to: z.string(),
  card: z.record(z.string(), z.unknown()),
  description: z.string().default(''),
});

const receiverForm = z.object({ to: z.string() });
const announcementForm = z.object({
  group: z.string(),
  /** An empty text clears the announcement. */
  content: z.string().default(''),
  mentionAll: z.boolean().default(false),
});

/** Lets tests and developers steer the services. README lists what it does. */
export function registerControlRoutes(
  server: FastifyInstance,
  { accounts, im, gate, roomsHost }: LocalContext,
) {
  // In order of planning, and the first one for a path wins: a plan of 503 with times 2, then one
  // of 500, answer 503, 503, 500.
  const planned: PlannedAnswer[] = [];
  // Ids are tried first, then email, then Vorna ID, so a text that fits several finds the account
  // by its id.
  const find = (who: string) => {
    const account = accounts.byAnyId(who) ?? accounts.byEmail(who) ?? accounts.byVornaId(who);
    if (!account) throw new Refusal(404, `Nobody here is called "${who}"`);
    return account;
  };
  const accountOf = ({ params }: FastifyRequest) => find((params as { who: string }).who);

  // Fastify runs this before it reads the body, so a refused control request is never parsed.
  server.addHook('onRequest', async (request, reply: FastifyReply) => {
    const path = request.url.split('?')[0];
    // The path that answers, however it was written: "/%63ontrol/" leads here too.
    if (request.routeOptions.url?.startsWith('/control/')) {
      await onlyFromHere(request);
      // Pages of any website can post other types without asking first (CORS).
      if (!request.headers['content-type']?.startsWith('application/json')) {
        throw new Refusal(415, 'Post JSON, with "Content-Type: application/json"');
      }
      return undefined;
    }
    // Browsers send OPTIONS on their own before some requests; it must not use up the plan meant
    // for the request itself.
    const answer =
      request.method === 'OPTIONS' ? undefined : planned.find((one) => one.path === path);
    if (!answer) return undefined;
    // Counted before the wait, so that a second request arriving during the delay doesn't meet a
    // plan that is already spent.
    answer.times -= 1;
    if (answer.times === 0) planned.splice(planned.indexOf(answer), 1);
    // After hijack, Fastify leaves the reply to this code, which sends nothing: the caller waits
    // until it gives up.
    if (answer.silent) return reply.hijack();
    await delay(answer.delayMs);
    return answer.status ? reply.code(answer.status).send(answer.body ?? {}) : undefined;
  });

  server.post('/control/answers', (request) => {
    planned.push(answerForm.parse(request.body));
    return { planned: planned.length };
  });
  server.post('/control/clock', (request) => {
    setClockAhead(clockForm.parse(request.body).aheadMs);
    // Read after the shift, so the caller sees the new time of the services.
    return { now: new Date(Date.now()).toISOString() };
  });
  server.post('/control/accounts/:who/end', (request) => {
    const account = accountOf(request);
    // First, so that the phone says why before it hears of what ends with it.
    im.kick(account.imUserId, endForm.parse(request.body ?? {}).kind);
    gate.sessions.endAll(account);
    return { ended: account.name };
  });
  server.post('/control/accounts/:who/cut', (request) => {
    const account = accountOf(request);
    // A host without cutLine skips this, and the answer is the same.
    roomsHost.cutLine?.(account.imUserId);
    return { cut: account.name };
  });
  server.post('/control/accounts/:who/status', (request) => {
    const { status } = statusForm.parse(request.body);
    // Any earlier end of a suspension is cleared, so a suspension set here has no end date.
    const account = accounts.update(accountOf(request).id, { status, suspendedUntil: null });
    if (status !== 'active') im.kick(account.imUserId, TYPES.KICKED_OUT_REST_API);
    return { name: account.name, status };
  });
  server.post('/control/notices', (request) => {
    const { to, card, description } = noticeForm.parse(request.body);
    const account = find(to);
    im.sendCustom({ user: account.imUserId }, card, { description });
    return { sent: account.name };
  });
  // The body is parsed twice, for the receiver and for the card. Zod drops keys that a form
  // doesn't name, so "to" doesn't end up in the card.
  for (const [name, form] of Object.entries(systemCards)) {
    server.post(`/control/notices/${name}`, (request) => {
      const account = find(receiverForm.parse(request.body).to);
      const card = form.parse(request.body);
      im.sendCustom({ user: account.imUserId }, card);
      return { sent: account.name, card };
    });
  }
  server.post('/control/notices/announcement', (request) => {
    const { group: wanted, ...announcement } = announcementForm.parse(request.body);
    const group = im.groups.named(wanted);
    if (!group) throw new Refusal(404, `No group here is called "${wanted}"`);
    const { groupID, ownerID, name } = group;
    // Done in the name of the group's owner, so the caller needs no member of the group.
    return { sent: name, settings: im.groups.changeSettings(ownerID, groupID, { announcement }) };
  });
}
