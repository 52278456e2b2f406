/** A penalty that its person can still appeal. */
export interface EligibleViolation {
  violationId: string;
  penaltyAction: string;
  /** The reason for the penalty; "" where the server does not say. */
  reason: string;
  reasonLabel: string;
  createdAt: string;
  /** As it is shown; null where the server names no day. */
  appealDeadlineLabel: string | null;
}

export const APPEAL_STATES = ['pending', 'approved', 'rejected'] as const;

export interface UgcAppeal {
  id: string;
  violationId: string;
  /** Null where the answer does not say, so that nothing counts as approved by mistake. */
  status: (typeof APPEAL_STATES)[number] | null;
  reason: string;
  penaltyAction: string;
  createdAt: string;
  reviewedAt: string;
  reviewerNote: string;
}
