import { expect, it, vi } from 'vitest';
import { queryClient } from '@/foundation/query/queryClient';
import type { AuthData } from '@/foundation/session/session.types';
import { setAuth } from '@/foundation/session/sessionStore';
import { redpacketCardQuery } from './cardQuery';

it('where the service tells of one at a time, only its refusals say that a red packet is for others', async () => {
  setAuth({
    user: { id: 'ann', wallets: [] },
    im: { userId: 'ann' },
    accessToken: 't',
  } as unknown as AuthData);
  const answers = { a: 403, b: 404, c: 422, d: 503, e: 200 };
  vi.stubGlobal('fetch', async (url: string) => {
    const id = url.split('/').at(-1) ?? '';
    const status = answers[id as keyof typeof answers] ?? 404;
    return Response.json({ data: { redpacketId: id, status: 'funded' } }, { status });
  });
  const cards = Object.keys(answers).map((id) => queryClient.fetchQuery(redpacketCardQuery(id)));
  const read = (await Promise.allSettled(cards)).map((one) =>
    one.status === 'fulfilled' ? (one.value?.status ?? null) : 'failed',
  );
  expect(read).toEqual([null, null, null, 'failed', 'funded']);
});
