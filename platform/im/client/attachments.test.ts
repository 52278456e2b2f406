/*
 * Plays a list of service answers to one upload, an answer for each attempt, and checks what comes
 * of it. An empty list at the end shows that the upload tried as often as expected and no less.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { IMMessage } from '@/platform/im/models/messages';
import { uploadAttachments } from './attachments';
import { uploadAnswer } from './uploadAnswer';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The status alone doesn't decide: 404 with this body is tried again, 404 with a JSON body is
 * final.
 */
const NOWHERE = '404 page not found';
const SENT = '{"url":"https://files/1"}';

it.each<[string, answers: [status: number, body: string][], outcome: string | number]>([
  [
    'while the service starts anew',
    [
      [502, ''],
      [404, NOWHERE],
      [200, SENT],
    ],
    'https://files/1',
  ],
  [
    'when the line breaks',
    [
      [0, ''],
      [200, SENT],
    ],
    'https://files/1',
  ],
  ['never, when it is too large', [[413, '<html>']], 413],
  ['never, when the service itself refuses', [[404, '{"code":404}']], 404],
])('a file is sent again %s', async (_name, answers, outcome) => {
  const left = [...answers];
  // Payload and local file share this address, which marks the file as not yet uploaded; otherwise
  // nothing would be sent.
  const uri = 'blob:1';
  const message = {
    type: 'TIMFileElem',
    payload: { fileUrl: uri },
    localFile: { uri, name: 'a.pdf', type: 'application/pdf' },
  } as unknown as IMMessage & { payload: { fileUrl: string } };
  const sent = uploadAttachments(
    message,
    {
      api: '',
      authorization: '',
      waitForLine: () => Promise.resolve(),
      uploadFile: async () => uploadAnswer(...(left.shift() ?? [500, ''])),
    },
    () => undefined,
  ).then(
    () => message.payload.fileUrl,
    ({ code }: { code: number }) => code,
  );
  // Skips the pauses between attempts; awaiting the result first would hang on the fake clock.
  await vi.runAllTimersAsync();
  expect([await sent, left]).toEqual([outcome, []]);
});
