import { asText } from '@/foundation/api/records';
import { t } from '@/foundation/i18n/texts';
import { accountRecord, jsonRecord } from '@/foundation/storage/storedRecord';
import { formatDateTime } from '@/moderation/parts/formatDateTime';
import { showToast } from '@/foundation/ui/toasts/toasts';

/** The times of the user's reports, by kind and id of the target. */
type ReportedTargets = Record<string, string>;
export type ReportedKind = 'post' | 'user';

const recordOf = accountRecord<ReportedTargets>(
  'vorna:reported-targets:v1',
  jsonRecord((stored) =>
    Object.fromEntries(
      Object.entries(stored).flatMap(([target, at]) => {
        const time = asText(at);
        return time ? [[target, time]] : [];
      }),
    ),
  ),
);

/** Kept in memory, too, in case the device can't store them. */
const held = new Map<string, Promise<ReportedTargets>>();

const storedFor = (userId: string) => recordOf(encodeURIComponent(userId));

function targetsOf(userId: string): Promise<ReportedTargets> {
  const known = held.get(userId);
  if (known) return known;
  const loading = storedFor(userId)
    .read()
    .then((stored) => stored ?? {});
  held.set(userId, loading);
  return loading;
}

/** When `userId` reported this on this device; null when they never did. */
export async function getReportedAt(
  kind: ReportedKind,
  targetId: string,
  userId: string,
): Promise<string | null> {
  if (!targetId || !userId) return null;
  return (await targetsOf(userId))[`${kind}:${targetId}`] ?? null;
}

export async function markReported(
  kind: ReportedKind,
  targetId: string,
  userId: string,
): Promise<void> {
  if (!targetId || !userId) return;
  const targets = await targetsOf(userId);
  targets[`${kind}:${targetId}`] = new Date().toISOString();
  await storedFor(userId)
    .write(targets)
    .catch((error: unknown) => console.warn('[report] not remembered', error));
}

/** Formats the time of a report on the page of the post. */
export const formatReportedAt = formatDateTime;

/** Whether the report form may open. If the user has reported the target before, this tells them so. */
export async function guardReport(
  kind: ReportedKind,
  targetId: string,
  userId: string,
): Promise<boolean> {
  if (!(await getReportedAt(kind, targetId, userId))) return true;
  showToast({
    type: 'info',
    text1: t(kind === 'post' ? 'appeal.report.alreadyPost' : 'appeal.report.alreadyUser'),
  });
  return false;
}
