import { nextTurn } from '@/local/api/turns';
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

/** What somebody chose to show of their chat with the assistant, for whoever has the link. */
const sharePage = (turns: readonly SharedTurn[]): string =>
  document('Vorna AI', `<h1>Vorna AI</h1>${turns.map(turnBody).join('')}`);

/** Each may have megabytes. */
const MOST_KEPT = 8;

/** The pages that were opened last: however many follow a link at once, its page is made once. */
export function createSharePages(turnsOf: (id: string) => readonly SharedTurn[]) {
  const pages = new Map<string, Promise<Buffer>>();
  const make = async (id: string) => {
    await nextTurn();
    return Buffer.from(sharePage(turnsOf(id)));
  };
  return (id: string): Promise<Buffer> => {
    const page = pages.get(id) ?? make(id);
    pages.delete(id);
    pages.set(id, page);
    page.catch(() => pages.delete(id));
    const [eldest = ''] = pages.size > MOST_KEPT ? pages.keys() : [];
    pages.delete(eldest);
    return page;
  };
}

export const goneSharePage = (): string =>
  document(
    'Vorna AI',
    '<h1>Vorna AI</h1><p>This chat is no longer shared.<br>这段对话已不再分享。</p>',
  );
