import * as z from 'zod/mini';
import { flag, id } from '@/foundation/schemas/schemas';
import { apiError } from './apiError';
import { api } from './client';
import { confirmedChange } from './confirmedChange';
import { uploadImage } from './uploads';

export const UGC_REPORT_REASONS = [
  'spam',
  'harassment',
  'hate_speech',
  'sexual_content',
  'scam',
  'other',
] as const;
export type UgcReportReason = (typeof UGC_REPORT_REASONS)[number];

export const UGC_REPORT_TARGET_TYPES = ['user', 'live_room', 'post'] as const;
export type UgcReportTargetType = (typeof UGC_REPORT_TARGET_TYPES)[number];

/** A chat message as evidence for a report. */
export interface ReportEvidenceMessage {
  msgId: string;
  msgType?: string;
  fromUserId?: string;
  text?: string;
  /** Seconds. */
  timestamp?: number;
}

export interface UgcReportRequest {
  /** Of a post its author, of a live room its host. */
  targetImUserId: string;
  reason: UgcReportReason;
  /** Tells a report that goes with a block from one that the user has written. */
  source?: 'block';
  /** A user when left out. */
  targetType?: UgcReportTargetType;
  /** The live room that is reported, or in which the reported person has misbehaved. */
  liveId?: string;
  /** Needed for a post. */
  targetPostId?: string;
  conversationId?: string;
  detail?: string;
  evidenceMessages?: readonly ReportEvidenceMessage[];
  evidenceImages?: readonly string[];
}

export interface UgcReportResult {
  /** The number of the report, which the user is shown. */
  id: string;
  /** A report of the same target is under review already. */
  deduped: boolean;
}

const MOST_MESSAGES = 50;
const MOST_IMAGES = 9;

const filled = (text: string | undefined) => text?.trim() || undefined;

/** Reports about a room go by its host, whichever of their lives it was; "" when there is neither. */
export const resolveLiveRoomId = (liveId: string, hostImUserId: string): string => {
  const host = hostImUserId.trim().toLowerCase();
  return host ? `live_${host}` : liveId.trim().toLowerCase();
};

/** The request body of a report, without empty fields. */
export function reportBody(report: UgcReportRequest) {
  const { targetType = 'user', evidenceMessages = [], evidenceImages = [] } = report;
  const targetImUserId = report.targetImUserId.trim();
  const images = evidenceImages.filter((url) => /^https?:\/\//i.test(url.trim()));
  const liveId = filled(report.liveId);
  const liveIds = {
    live_room: resolveLiveRoomId(liveId ?? '', targetImUserId),
    user: liveId,
    post: undefined,
  };
  return {
    targetImUserId,
    reason: report.reason,
    source: report.source,
    targetType,
    liveId: liveIds[targetType],
    targetPostId: targetType === 'post' ? filled(report.targetPostId) : undefined,
    conversationId: filled(report.conversationId),
    detail: filled(report.detail),
    evidenceMessages:
      evidenceMessages.length > 0 ? evidenceMessages.slice(0, MOST_MESSAGES) : undefined,
    evidenceImages: images.length > 0 ? images.slice(0, MOST_IMAGES) : undefined,
  };
}

const result = z.object({ id, deduped: flag });

/** Sends a report to moderation. */
export async function createUgcReport(report: UgcReportRequest): Promise<UgcReportResult> {
  const body = reportBody(report);
  if (body.targetType === 'post' && !body.targetPostId) {
    throw apiError(400, 'chatMoreAlerts.reportFailed');
  }
  const call = { read: result, failed: 'chatMoreAlerts.reportFailed' } as const;
  const send = () => api.post('/api/ugc/reports', body, call);
  // The service marks a repeated report as a duplicate; for its author it is still the first one.
  return confirmedChange(send, async () => ({ ...(await send()), deduped: false }));
}

/** Uploads pictures as evidence; returns their addresses in the same order. */
export async function uploadEvidence(images: readonly string[]): Promise<string[]> {
  const urls: string[] = [];
  for (const uri of images) {
    urls.push((await uploadImage(uri)).url);
  }
  return urls;
}
