/*
 * Turns plain POST requests into moderators' decisions. Where a body matters, zod checks it, the
 * path yields an id or an account, and Review decides; the lists come straight from Reports and
 * Appeals. The moderation service registers these paths only where settings.control is set.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { Refusal } from '@/local/api/answers';
import type { LocalContext } from '@/local/service';
import type { Appeals } from './appeals';
import { PENALTIES } from './penalties';
import type { Reports } from './reports';
import type { Review } from './review';

const penalty = z.enum(PENALTIES);
const note = z.string().max(2000).optional();
const reportDecision = z.object({ penalty: penalty.optional(), note });
const appealDecision = z.object({ decision: z.enum(['approved', 'rejected']), note });
const measure = z.object({ penalty, reason: z.string().default('other'), note });

interface Door {
  reports: Reports;
  appeals: Appeals;
  review: Review;
}

/** Control paths for reports, appeals and penalties: on this machine, tests and developers decide. */
export function registerReviewDoor(
  api: FastifyInstance,
  { accounts, gate }: LocalContext,
  { reports, appeals, review }: Door,
) {
  // '12' gives 12, while 'abc' gives NaN and so 0: Review gets a number to look up in either case.
  const idOf = ({ params }: FastifyRequest) => Number((params as { id: string }).id) || 0;
  const accountOf = ({ params }: FastifyRequest) => {
    const { who } = params as { who: string };
    // The first match wins: any id, then the email, then the Vorna id.
    const account = accounts.byAnyId(who) ?? accounts.byEmail(who) ?? accounts.byVornaId(who);
    if (!account) throw new Refusal(404, `Nobody here is called "${who}"`);
    return account;
  };
  api.post('/control/reports', () => reports.newest());
  api.post('/control/reports/:id', (request) => {
    // A request without a body counts as {}. That names no penalty, so the report is dismissed.
    const decision = reportDecision.parse(request.body ?? {});
    return review.decideReport(idOf(request), decision.penalty, decision.note);
  });
  api.post('/control/appeals', () => appeals.pending());
  api.post('/control/appeals/:id', (request) => {
    // Has no such fallback: an appeal needs an explicit decision, so a missing body is refused.
    const decision = appealDecision.parse(request.body);
    return review.decideAppeal(idOf(request), decision.decision, decision.note);
  });
  api.post('/control/accounts/:who/penalty', (request) => {
    const { penalty: wanted, reason, note: said } = measure.parse(request.body);
    return review.penalise(accountOf(request), wanted, reason, said);
  });
  api.post('/control/accounts/:who/appeal-token', (request) => ({
    appealToken: gate.appealTokens.issue(accountOf(request)),
  }));
}
