import type { FastifyRequest } from 'fastify';
import { z } from 'zod';
import { ok, Refusal } from '@/local/api/answers';
import { createRateLimit } from '@/local/api/rateLimit';
import type { Service } from '@/local/service';
import { createCalls } from './calls';
import { callMigrations } from './records';

const startForm = z.object({
  calleeImUserId: z.string().trim().min(1).max(64),
  mediaType: z.enum(['audio', 'video']).default('audio'),
  /** The call's room gets this name; the fixed form keeps callers from naming the room of a live. */
  callId: z
    .string()
    .regex(/^call-[0-9a-f]{32}$/)
    .optional()
    .catch(undefined),
  /** The seconds until the call ends unanswered, for apps that decide so. */
  timeout: z.number().min(5).max(60).optional().catch(undefined),
});

const TIDY_MS = 1000;
const ENDINGS = { cancel: 'cancelled', reject: 'rejected', end: 'ended' } as const;

interface OfCall {
  Params: { id: string };
}

/** Calls between two people. */
export const calls: Service = {
  migrations: callMigrations,
  register({ api }, context) {
    const known = createCalls(context);
    const mayCall = createRateLimit(20, 60_000);
    const me = (request: FastifyRequest) => context.gate.requireAccount(request).imUserId;
    const standing = ({ id, status }: ReturnType<typeof known.find>) => ok({ callId: id, status });

    api.post('/api/call/start', (request) => {
      const account = context.gate.requireAccount(request);
      const { calleeImUserId, ...wanted } = startForm.parse(request.body);
      if (!mayCall(account.imUserId)) {
        throw new Refusal(429, ['Too many calls; wait a minute', '呼叫过于频繁，请稍后再试']);
      }
      return standing(known.begin(account, calleeImUserId, wanted));
    });
    api.get<OfCall>('/api/call/:id', (request) =>
      standing(known.find(me(request), request.params.id)),
    );
    api.post<OfCall>('/api/call/:id/accept', async (request) =>
      ok(await known.accept(me(request), request.params.id)),
    );
    api.post<OfCall>('/api/call/:id/token', async (request) =>
      ok(await known.admit(me(request), request.params.id)),
    );
    for (const [path, status] of Object.entries(ENDINGS)) {
      api.post<OfCall>(`/api/call/:id/${path}`, (request) =>
        standing(known.finish(me(request), request.params.id, status)),
      );
    }

    // Ends the call of an account that is suspended or deleted.
    const stopHearing = context.accounts.onChanged(({ imUserId, status }) => {
      if (status !== 'active') known.leave(imUserId);
    });
    const timer = setInterval(
      () => void known.expireCalls().catch((error: unknown) => console.error('[calls]', error)),
      TIDY_MS,
    );
    timer.unref();
    api.addHook('onClose', async () => {
      clearInterval(timer);
      stopHearing();
    });
  },
};
