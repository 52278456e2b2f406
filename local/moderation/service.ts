import { z } from 'zod';
import { ok, Refusal } from '@/local/api/answers';
import { createBrake } from '@/local/api/brake';
import type { Service } from '@/local/service';
import { createReports, reportMigrations } from './reports';

const text = (longest: number) => z.string().trim().max(longest);

const reportForm = z.object({
  targetImUserId: text(128).min(1),
  reason: z.enum(['spam', 'harassment', 'hate_speech', 'sexual_content', 'scam', 'other']),
  source: z.literal('block').optional(),
  targetType: z.enum(['user', 'live_room', 'post']).default('user'),
  liveId: text(160).optional(),
  targetPostId: text(64).optional(),
  conversationId: text(160).optional(),
  detail: text(2000).optional(),
  evidenceMessages: z
    .array(
      z.object({
        msgId: text(200).min(1),
        msgType: text(64).optional(),
        fromUserId: text(128).optional(),
        text: text(500).optional(),
        timestamp: z.number().int().optional(),
      }),
    )
    .max(50)
    .default([]),
  evidenceImages: z
    .array(z.url({ protocol: /^https?$/ }).max(2000))
    .max(9)
    .default([]),
});

/** What people report about each other, for those who look after them. */
export const moderation: Service = {
  migrations: reportMigrations,
  register({ api }, { store, gate, settings }) {
    const reports = createReports(store);
    // One person's reports must not bury those of the others.
    const mayReport = createBrake(30, 3_600_000);
    api.post('/api/ugc/reports', (request) => {
      const { imUserId } = gate.asking(request);
      const report = reportForm.parse(request.body);
      if (!mayReport(imUserId)) throw new Refusal(429, 'Too many reports. Try again later.');
      if (report.targetType === 'post' && !report.targetPostId) {
        throw new Refusal(400, 'targetPostId is required for post reports');
      }
      return ok(reports.add(imUserId, report));
    });
    if (settings.control) api.post('/control/reports', () => reports.newest());
  },
};
