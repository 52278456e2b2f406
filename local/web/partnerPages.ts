import type { FastifyInstance } from 'fastify';
import { z } from 'zod';
import type { LocalContext } from '@/local/service';
import { createPartners } from '@/local/tasks/partners';

type Document = (language: string, title: string, body: string) => string;

const allowQuery = z.object({
  state: z.string().max(100),
  handle: z.string().trim().max(16).default(''),
  answer: z.enum(['allow', 'cancel']).default('cancel'),
});
const HANDLE = /^@?(\w{1,15})$/;

/** Pages that stand for X and Kaito, where people link their accounts. */
export function registerPartnerPages(
  server: FastifyInstance,
  { store, settings }: LocalContext,
  document: Document,
) {
  const partners = createPartners(store);
  const html = (title: string, body: string) =>
    document('en', title, `<div class="wallet"><h1>${title}</h1>${body}</div>`);
  /** Leads to the app from the next page: the forms of these pages may only go to their own host. */
  const wayBack = (link: string) => {
    const next = `${settings.appOrigin}/return.html?link=${encodeURIComponent(link)}`;
    return `<meta http-equiv="refresh" content="0;url=${next}">`;
  };

  server.get<{ Querystring: { state?: string } }>('/x/authorize', ({ query }, reply) => {
    const state = /^[0-9a-f]{32}$/.exec(query.state ?? '')?.[0] ?? '';
    const body =
      `<p>Vorna wants to read the name of your X account. This page plays X on your machine.</p>` +
      `<form action="/x/answer"><input type="hidden" name="state" value="${state}">` +
      `<label>Your X account <input name="handle" maxlength="16" placeholder="@name" required autofocus></label>` +
      `<button name="answer" value="allow">Allow</button>` +
      `<button name="answer" value="cancel" formnovalidate>Cancel</button></form>`;
    return reply.type('text/html').send(html('X', body));
  });
  server.get('/x/answer', ({ query }, reply) => {
    const { state, handle, answer } = allowQuery.parse(query);
    const name = HANDLE.exec(handle)?.[1];
    const refusal = name ? undefined : 'Enter the name of your X account';
    const reason =
      answer === 'cancel'
        ? 'You have cancelled at X'
        : (refusal ?? partners.finishXRequest(state, name ?? ''));
    const outcome = reason ? `error&${new URLSearchParams({ reason })}` : 'success';
    return reply.type('text/html').send(html('X', wayBack(`vorna://auth/x?status=${outcome}`)));
  });
  server.get('/x/vorna', (_request, reply) => {
    const body =
      `<p>Vorna’s own account at X.</p>` +
      `<form action="/x/followed"><button>Follow</button></form>`;
    return reply.type('text/html').send(html('@vorna', body));
  });
  server.get('/x/followed', (_request, reply) =>
    reply.type('text/html').send(html('X', wayBack('vorna://'))),
  );

  server.get<{ Querystring: { code?: string } }>('/kaito', ({ query }, reply) => {
    const code = query.code?.trim().toUpperCase();
    const outcome =
      code && partners.useKaitoCode(code) ? 'Linked with Vorna' : 'This code is not valid';
    const body =
      `${code ? `<p>${outcome}</p>` : ''}<form><label>Your code from Vorna <input name="code" required></label>` +
      `<button>Link</button></form>`;
    return reply.type('text/html').send(html('Kaito', body));
  });
}
