/*
 * Carries out decisions on reports and appeals, writing each one down together with its notices in
 * one store transaction. A report with a penalty goes from decideReport to the inner penalise,
 * which adds the violation and tells the account; the outer penalise files a report first and then
 * takes the same path. decideAppeal comes back to that violation later and revokes it on approval.
 * The refusals stand before the transactions, and a report or appeal that has been decided is not
 * decided again.
 */
import type { Account } from '@/local/accounts/accounts';
import { Refusal } from '@/local/api/answers';
import { SYSTEM_USER } from '@/local/im/people/profiles';
import type { LocalContext } from '@/local/service';
import { reasonLabelOf, type Appeals } from './appeals';
import { appealableUntil, type Penalties, type Penalty } from './penalties';
import type { Reports } from './reports';

/** The notices name a warning by a word of their own. */
const noticeWordOf = (penalty: Penalty) => (penalty === 'warning' ? 'warn' : penalty);

/**
 * What decideReport hands to penalise. The field report is the id of the report behind the
 * penalty, and post is set only if that report names one.
 */
interface Measure {
  penalty: Penalty;
  reason: string;
  note?: string;
  report: number;
  post?: string;
}

export type Review = ReturnType<typeof createReview>;

/** Decisions of moderators about reports and appeals. Everybody concerned gets a notice from Vorna. */
export function createReview(
  { store, accounts, im }: Pick<LocalContext, 'store' | 'accounts' | 'im'>,
  reports: Reports,
  penalties: Penalties,
  appeals: Appeals,
) {
  const tell = (account: Account, card: object) =>
    im.sendCustom(
      { user: account.imUserId },
      { businessID: 'vorna_moderation_notice', version: 1, ...card },
    );

  // Runs inside decideReport's transaction. The violation has to be added first, since the notice
  // carries its id and the deadline worked out from it.
  function penalise(account: Account, { penalty, reason, note, report, post }: Measure) {
    return store.transaction(() => {
      const violation = penalties.add(account, { penalty, reason, report, post });
      tell(account, {
        kind: 'report_target',
        reportId: report,
        reason,
        reasonLabel: reasonLabelOf(reason),
        penaltyAction: noticeWordOf(penalty),
        adminNote: note,
        targetPostId: post,
        violationId: violation.id,
        canAppeal: true,
        appealDeadlineAt: new Date(appealableUntil(violation)).toISOString(),
      });
      return violation;
    });
  }

  /** Decides a report; without a penalty it is dismissed. */
  function decideReport(id: number, penalty?: Penalty, note?: string) {
    const report = reports.find(id);
    if (!report) throw new Refusal(404, `There is no report ${id}`);
    if (report.outcome) throw new Refusal(409, `Report ${id} has been decided`);
    const target = accounts.byAnyId(report.targetImUserId);
    // Asked before anything is closed, or the report would end as 'actioned' with nobody
    // penalised. A dismissal goes through without a known target.
    if (penalty && !target) throw new Refusal(404, `Report ${id} is about nobody known here`);
    const reporter = accounts.byAnyId(report.reporter);
    const outcome = penalty ? 'actioned' : 'dismissed';
    return store.transaction(() => {
      reports.close(id, outcome);
      const { reason, targetPostId: post } = report;
      const violation =
        penalty && target && penalise(target, { penalty, reason, note, report: id, post });
      // People who only blocked somebody wait for no answer.
      if (reporter && !report.source) {
        tell(reporter, {
          kind: 'report_outcome',
          reportId: id,
          outcome,
          reason,
          reasonLabel: reasonLabelOf(reason),
          targetUserId: target?.id,
          targetNickname: target?.name,
        });
      }
      // A dismissed report has no violation, so violationId is undefined then.
      return { outcome, violationId: violation?.id };
    });
  }

  return {
    decideReport,
    /** Penalises an account that nobody has reported: the report is filed in Vorna's own name. */
    penalise(account: Account, penalty: Penalty, reason: string, note?: string) {
      const report = { targetImUserId: account.imUserId, reason, targetType: 'user' } as const;
      // The report has to be stored first: decideReport looks it up by its id, and the violation
      // refers to it.
      return decideReport(reports.add(SYSTEM_USER, report).id, penalty, note);
    },
    decideAppeal(id: number, decision: 'approved' | 'rejected', note?: string) {
      const appeal = appeals.find(id);
      if (!appeal) throw new Refusal(404, `There is no appeal ${id}`);
      if (appeal.status !== 'pending') throw new Refusal(409, `Appeal ${id} has been decided`);
      // The violation or the account may be missing. The appeal is decided all the same; only the
      // revoking or the notice falls away.
      const violation = penalties.find(appeal.violation);
      const account = accounts.byId(appeal.account);
      return store.transaction(() => {
        appeals.decide(appeal, decision, note ?? null);
        if (violation && decision === 'approved') penalties.revoke(violation);
        if (account) {
          tell(account, {
            kind: 'appeal_result',
            decision,
            appealId: id,
            violationId: appeal.violation,
            reviewerNote: note,
            penaltyAction: violation && noticeWordOf(violation.penalty),
          });
        }
        return { decision };
      });
    },
  };
}
