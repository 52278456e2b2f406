import { finished } from 'node:stream/promises';
import type { FastifyReply } from 'fastify';
import { createCallerLimit, yieldToOthers } from '@/local/api/turns';
import type { SharedTurn } from './protocol';

const escaped = (text: string) =>
  text
    .replaceAll('&', '&#38;')
    .replaceAll('<', '&#60;')
    .replaceAll('>', '&#62;')
    .replaceAll('"', '&#34;')
    .replaceAll("'", '&#39;');

/** Bold words stay bold; everything else is shown as it was written. */
const written = (text: string) =>
  escaped(text).replace(/\*\*(?!\s)([^*\n]{1,500})(?<!\s)\*\*/g, '<strong>$1</strong>');

const STYLE = `
  .question { margin: 28px 0 12px auto; width: fit-content; max-width: 84%; padding: 10px 14px;
    border-radius: 14px 14px 4px; background: #0067fe; color: #fff; }
  .answer, .question { white-space: pre-wrap; overflow-wrap: anywhere; }
  .file { color: light-dark(#667085, #9ca3af); font-size: 14px; text-align: right; }`;

const turnBody = ({ q, a, attachments }: SharedTurn) => {
  const question = q.trim() ? `<p class="question">${escaped(q)}</p>` : '';
  const files = attachments.map(({ name }) => `<p class="file">${escaped(name)}</p>`).join('');
  return `${question}${files}<p class="answer">${written(a)}</p>`;
};

const document = (title: string, body: string) =>
  `<!doctype html><html><head><meta charset="utf-8">` +
  `<meta name="viewport" content="width=device-width, initial-scale=1">` +
  `<meta name="robots" content="noindex"><title>${title}</title>` +
  `<link rel="stylesheet" href="/pages/document.css"><style>${STYLE}</style>` +
  `</head><body><main>${body}</main></body></html>`;

/** The page of a shared chat with the assistant, for everybody who has its link. */
const sharePage = (turns: readonly SharedTurn[]): string =>
  document('Vorna AI', `<h1>Vorna AI</h1>${turns.map(turnBody).join('')}`);

/** Shared pages of one account that are in memory at once: each may have megabytes. */
const MOST_OPEN = 4;

interface OpenPage {
  page: Promise<Buffer>;
  readers: number;
  close(): void;
}

/** Makes a shared page once for all who open it at the same time, and keeps it until the last of them has it. */
export function createSharePages(turnsOf: (id: string) => readonly SharedTurn[]) {
  const inLine = createCallerLimit(MOST_OPEN);
  const open = new Map<string, OpenPage>();

  function begin(id: string, sharer: string): OpenPage {
    let close = () => {};
    const isRead = new Promise<void>((resolve) => (close = resolve));
    const page = new Promise<Buffer>((resolve, reject) => {
      const make = async () => {
        await yieldToOthers();
        // All readers may have left while the page waited for its turn.
        if (open.get(id)?.page === page) resolve(Buffer.from(sharePage(turnsOf(id))));
        await isRead;
      };
      inLine(sharer, make).catch(reject);
    });
    return { page, readers: 0, close };
  }

  return async (id: string, sharer: string, reply: FastifyReply): Promise<FastifyReply> => {
    const one = open.get(id) ?? begin(id, sharer);
    open.set(id, one);
    one.readers += 1;
    const isGone = finished(reply.raw).catch(() => undefined);
    void isGone.then(() => {
      one.readers -= 1;
      if (one.readers > 0) return;
      open.delete(id);
      one.close();
    });
    const page = await Promise.race([one.page, isGone]);
    return page ? reply.send(page) : reply;
  };
}

export const goneSharePage = (): string =>
  document(
    'Vorna AI',
    '<h1>Vorna AI</h1><p>This chat is no longer shared.<br>这段对话已不再分享。</p>',
  );
