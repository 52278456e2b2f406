import { randomUUID } from 'node:crypto';
import type { FastifyRequest } from 'fastify';
import { z } from 'zod';
import { deviceOf, sourceOf } from '@/local/accounts/devices';
import { ok, Refusal } from '@/local/api/answers';
import type { Service } from '@/local/service';
import { cardMigrations } from './cards';
import { checkinMigrations } from './checkins';
import { inviteMigrations } from './invites';
import { newbieMigrations } from './newbies';
import { partnerMigrations } from './partners';
import { pointsMigrations } from './points';
import { socialMigrations } from './socialTasks';
import { createTasks } from './tasks';
import { tokensMigrations } from './tokens';

const bindForm = z.object({
  code: z.string().max(64),
  deviceFingerprint: z.string().max(128).nullish(),
});
const month = z.string().regex(/^\d{4}-(0[1-9]|1[0-2])$/);
const day = z.iso.date();
const exchangeForm = z.object({ points: z.number().int().positive().max(1_000_000_000) });
const pageQuery = z.object({
  page: z.coerce.number().int().min(1).max(10_000).default(1),
  limit: z.coerce.number().int().min(1).max(100).default(20),
});
const followForm = z.object({ evidence: z.object({ confirmed: z.literal(true) }) });
const idempotencyKeySchema = z
  .string()
  .min(8)
  .max(100)
  .catch(() => randomUUID());

const isChinese = ({ headers }: FastifyRequest) => headers['x-app-language'] === 'zh';
/** The idempotency key of a request: the same key means the same request, sent again. */
const idempotencyKeyOf = ({ headers }: FastifyRequest) =>
  idempotencyKeySchema.parse(headers['idempotency-key']);

export const tasks: Service = {
  migrations: [
    ...inviteMigrations,
    ...pointsMigrations,
    ...cardMigrations,
    ...checkinMigrations,
    ...newbieMigrations,
    ...socialMigrations,
    ...partnerMigrations,
    ...tokensMigrations,
  ],
  register({ api }, context) {
    const { gate, settings } = context;
    const all = createTasks(context);
    const { points, cards, tokens, partners, community, newbies, invites, social, checkins } = all;
    /**
     * Remembers the device of the app, whose id differs from the sign-in page's: nobody can invite themselves on it.
     */
    const requireAccount = (request: FastifyRequest) => {
      const account = gate.requireAccount(request);
      const device = deviceOf(request);
      if (device && !gate.sessions.isKnownDevice(account, device))
        gate.sessions.rememberDevice(account, device);
      return account;
    };
    const path = (rest: string) => `/api/task-center/${rest}`;

    const newbie = (request: FastifyRequest) => {
      const account = requireAccount(request);
      return {
        ...newbies.state(account),
        communityGuides: community.guides,
        xGuide: {
          bound: partners.hasX(account),
          profileUrl: `${settings.webOrigin}/x/vorna`,
          officialHandle: 'vorna',
        },
      };
    };
    api.get(path('home'), (request) => {
      const account = requireAccount(request);
      // First, since it may find a task done, and add points to the balance.
      const begun = newbie(request);
      return ok({
        balance: points.balanceOf(account),
        todayEarnedPoints: points.earnedToday(account),
        lotteryChances: invites.drawsLeft(account),
        rewards: tokens.balances(account),
        checkin: checkins.state(account),
        newbie: begun,
      });
    });
    api.get(path('interaction'), (request) =>
      ok(social.state(requireAccount(request), sourceOf(request))),
    );

    api.get(path('checkin'), (request) => ok(checkins.state(requireAccount(request))));
    api.post(path('checkin'), (request) => ok(checkins.checkIn(requireAccount(request))));
    api.get(path('checkin/calendar'), (request) => {
      const query = z.object({ month: month.optional() }).parse(request.query);
      return ok(checkins.calendar(requireAccount(request), query.month));
    });
    api.post(path('checkin/makeup'), (request) => {
      const { date } = z.object({ date: day }).parse(request.body);
      checkins.makeUp(requireAccount(request), date);
      return ok(checkins.state(requireAccount(request)));
    });
    api.get(path('checkin/multiplier'), (request) =>
      ok(checkins.multiplier(requireAccount(request))),
    );
    api.post(path('checkin/multiplier'), (request) => {
      const { enabled } = z.object({ enabled: z.boolean() }).parse(request.body);
      return ok(checkins.setMultiplier(requireAccount(request), enabled));
    });
    api.get(path('inventory'), (request) => ok({ items: cards.all(requireAccount(request)) }));

    api.get(path('newbie'), (request) => ok(newbie(request)));
    api.post(path('newbie/items/follow_x/complete'), (request) => {
      followForm.parse(request.body);
      const account = requireAccount(request);
      if (!partners.hasX(account)) {
        throw new Refusal(400, ['Bind your X account first', '请先完成绑定 X 账号']);
      }
      newbies.finish(account, 'follow_x');
      return ok(newbie(request));
    });
    api.post(path('newbie/claim'), (request) => {
      newbies.claim(requireAccount(request));
      return ok(newbie(request));
    });
    api.post(path('newbie/open'), (request) => {
      const rewards = newbies.open(requireAccount(request));
      return ok({ rewards, pointsAwarded: rewards.points, newbie: newbie(request) });
    });

    api.post('/api/auth/x/authorize', (request) => {
      const state = partners.createXRequest(requireAccount(request));
      return ok({ authorizeUrl: `${settings.webOrigin}/x/authorize?state=${state}` });
    });
    api.get('/api/auth/x/binding', (request) =>
      ok({ bound: partners.hasX(requireAccount(request)) }),
    );
    api.post(path('kaito/connect-code'), (request) =>
      ok(partners.createKaitoCode(requireAccount(request))),
    );
    api.get(path('kaito/link-status'), (request) =>
      ok({ linked: partners.hasKaito(requireAccount(request)) }),
    );

    api.get(path('invite'), (request) => ok(invites.state(requireAccount(request))));
    api.post(path('invite/bind'), (request) => {
      const { code, deviceFingerprint } = bindForm.parse(request.body);
      const device = deviceFingerprint || sourceOf(request);
      return ok(invites.bind(requireAccount(request), code, { device, address: request.ip }));
    });
    api.get(path('lottery/chances'), (request) =>
      ok({ items: invites.draws(requireAccount(request), pageQuery.parse(request.query)) }),
    );
    api.post(path('lottery/draw'), (request) =>
      ok(invites.draw(requireAccount(request), idempotencyKeyOf(request))),
    );

    api.get(path('points'), (request) =>
      ok({ balance: points.balanceOf(requireAccount(request)) }),
    );
    api.get(path('points/ledger'), (request) => {
      const rows = points.rows(requireAccount(request), pageQuery.parse(request.query));
      return ok({ items: rows.map((row) => points.describe(row, isChinese(request))) });
    });
    api.get(path('rewards'), (request) =>
      ok({ balances: tokens.balances(requireAccount(request)) }),
    );
    api.get(path('rewards/ledger'), (request) =>
      ok({
        items: tokens.rows(
          requireAccount(request),
          pageQuery.parse(request.query),
          isChinese(request),
        ),
      }),
    );
    api.post(path('exchange'), (request) => {
      const { points: amount } = exchangeForm.parse(request.body);
      return ok(all.exchange(requireAccount(request), amount, idempotencyKeyOf(request)));
    });
    api.get(path('exchange/orders'), (request) => {
      const rows = points.rows(requireAccount(request), pageQuery.parse(request.query), 'exchange');
      const items = rows.map(({ id, delta, createdAt }) => ({
        id,
        pointsSpent: -delta,
        tokenAmount: String(-delta),
        asset: 'VORNA',
        createdAt: new Date(createdAt).toISOString(),
      }));
      return ok({ items });
    });

    api.post('/user-api/points/v2/signin', (request) =>
      ok({ claimed: all.visit(requireAccount(request)) }),
    );
  },
};
