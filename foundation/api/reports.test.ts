import { expect, it } from 'vitest';
import { createUgcReport, reportBody, type UgcReportRequest } from './reports';

const spam = { targetImUserId: ' Ann ', reason: 'spam' } as const;
const pictures = (count: number) => Array.from({ length: count }, (_, n) => `https://a.b/${n}`);

it.each<[string, Partial<UgcReportRequest>, object]>([
  ['a person', {}, { targetType: 'user' }],
  [
    'a person in a live room',
    { liveId: ' 7 ', targetPostId: '9' },
    { targetType: 'user', liveId: '7' },
  ],
  ['a live room by its host', { targetType: 'live_room', liveId: '7' }, { liveId: 'live_ann' }],
  ['a post', { targetType: 'post', targetPostId: ' 9 ', liveId: '7' }, { targetPostId: '9' }],
  ['blank words', { detail: '  ', conversationId: ' ' }, {}],
  [
    'more pictures than fit, and one that only this device has',
    { evidenceImages: ['file:///x.png', ...pictures(12)] },
    { evidenceImages: pictures(9) },
  ],
])('sends of a report about %s only what says something', (_, given, sent) => {
  const body: unknown = JSON.parse(JSON.stringify(reportBody({ ...spam, ...given })));
  const targetType = given.targetType ?? 'user';
  expect(body).toEqual({ targetImUserId: 'Ann', reason: 'spam', targetType, ...sent });
});

it('refuses a report about no post', async () => {
  const report = { ...spam, targetType: 'post', targetPostId: ' ' } as const;
  await expect(createUgcReport(report)).rejects.toMatchObject({ code: 400 });
});
