import { appJsonHeaders } from './headers';
import { asIdText } from './records';
import { failingCode, failureOf, payloadOf, sendJson } from './transport';

export const UGC_REPORT_REASONS = [
  'spam',
  'harassment',
  'hate_speech',
  'sexual_content',
  'scam',
  'other',
] as const;
export type UgcReportReason = (typeof UGC_REPORT_REASONS)[number];

/** A chat message that shows what a report is about. */
export interface ReportEvidenceMessage {
  msgId: string;
  msgType?: string;
  fromUserId?: string;
  text?: string;
  /** Seconds. */
  timestamp?: number;
}

export interface UgcReportRequest {
  targetImUserId: string;
  reason: UgcReportReason;
  /** Tells a report that goes with a block from one that the user has written. */
  source?: 'block';
  conversationId?: string;
  detail?: string;
  evidenceMessages?: readonly ReportEvidenceMessage[];
  evidenceImages?: readonly string[];
}

const MOST_MESSAGES = 50;
const MOST_IMAGES = 9;

/** Sends a report to those who look after Vorna; gives its id. */
export async function createUgcReport(token: string, report: UgcReportRequest): Promise<string> {
  const { evidenceMessages = [], evidenceImages = [], ...rest } = report;
  const images = evidenceImages.filter((url) => /^https?:\/\//i.test(url)).slice(0, MOST_IMAGES);
  const body = {
    ...rest,
    targetType: 'user',
    ...(evidenceMessages.length > 0 && {
      evidenceMessages: evidenceMessages.slice(0, MOST_MESSAGES),
    }),
    ...(images.length > 0 && { evidenceImages: images }),
  };
  const headers = appJsonHeaders(token);
  const answer = await sendJson('/api/ugc/reports', { method: 'POST', headers, body });
  const id = asIdText(payloadOf(answer).id);
  const code = answer.isOk ? failingCode(answer) : answer.status;
  if (code !== undefined) throw failureOf(code, answer.body, 'chatMoreAlerts.reportFailed');
  if (!id) throw failureOf(500, {}, 'chatMoreAlerts.reportFailed');
  return id;
}
