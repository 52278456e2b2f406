import { z } from 'zod';
import type { ModelSettings } from '@/local/settings';
import { textPiece, type AnswerPiece } from './protocol';

export interface ModelMessage {
  role: 'system' | 'user' | 'assistant';
  content: string | object[];
}

const models = z.object({ data: z.array(z.object({ id: z.string() })).min(1) });
const part = z.object({
  choices: z
    .array(
      z.object({
        delta: z
          .object({
            content: z.string().nullish(),
            /** The model's thoughts, which some services send apart from its answer. */
            reasoning_content: z.string().nullish(),
          })
          .nullish(),
      }),
    )
    .default([]),
});

/** The lines of a stream, wherever it was cut. */
async function* linesOf(body: ReadableStream<Uint8Array>): AsyncGenerator<string> {
  let rest = '';
  const decoder = new TextDecoder();
  for await (const bytes of body) {
    const lines = (rest + decoder.decode(bytes, { stream: true })).split(/\r?\n/);
    rest = lines.pop() ?? '';
    yield* lines;
  }
  if (rest) yield rest;
}

const OPEN = '<think>';
const CLOSE = '</think>';

/** How many letters at the end of a text may be the beginning of a mark. */
function openEnd(text: string, mark: string): number {
  for (let length = Math.min(mark.length - 1, text.length); length > 0; length -= 1) {
    if (text.endsWith(mark.slice(0, length))) return length;
  }
  return 0;
}

/** Separates a model's answer from its thoughts between `<think>` marks, which may come in pieces. */
export function createThoughtFilter() {
  let held = '';
  let isThinking = false;
  const pieceOf = (content: string): AnswerPiece[] => {
    if (!content) return [];
    return [isThinking ? { type: 'thought', data: { content } } : textPiece(content)];
  };
  const take = (text: string): AnswerPiece[] => {
    const pieces: AnswerPiece[] = [];
    held += text;
    for (;;) {
      const mark = isThinking ? CLOSE : OPEN;
      const at = held.indexOf(mark);
      if (at < 0) {
        const end = held.length - openEnd(held, mark);
        pieces.push(...pieceOf(held.slice(0, end)));
        held = held.slice(end);
        return pieces;
      }
      pieces.push(...pieceOf(held.slice(0, at)));
      held = held.slice(at + mark.length);
      isThinking = !isThinking;
    }
  };
  /** `end` gives the text that was held back as the possible beginning of a mark. */
  return { take, end: () => pieceOf(held) };
}

/** Streams a model's answer from a service that has the usual chat API. */
export async function* askModel(
  messages: readonly ModelMessage[],
  { url, key, model }: ModelSettings,
  signal: AbortSignal,
): AsyncGenerator<AnswerPiece> {
  const headers = {
    'Content-Type': 'application/json',
    ...(key && { Authorization: `Bearer ${key}` }),
  };
  const chosen =
    model ||
    models.parse(await (await fetch(`${url}/models`, { headers, signal })).json()).data[0]?.id;
  const answer = await fetch(`${url}/chat/completions`, {
    method: 'POST',
    headers,
    signal,
    body: JSON.stringify({ model: chosen, stream: true, messages }),
  });
  if (!answer.ok || !answer.body) throw new Error(`The model's service answered ${answer.status}`);
  const filter = createThoughtFilter();
  let thought = '';
  for await (const line of linesOf(answer.body)) {
    const data = line.startsWith('data:') ? line.slice(5).trim() : '';
    if (data === '[DONE]') break;
    if (!data) continue;
    const { content, reasoning_content: reasoning } =
      part.parse(JSON.parse(data)).choices[0]?.delta ?? {};
    const pieces = filter.take(content ?? '');
    if (reasoning) pieces.unshift({ type: 'thought', data: { content: reasoning } });
    for (const piece of pieces) {
      if (piece.type !== 'thought') {
        yield piece;
        continue;
      }
      // The app shows the latest thought: its last line, as far as that has come.
      thought = (thought + piece.data.content).slice(-2000);
      const latest = thought.trimEnd().split('\n').at(-1)?.trim();
      if (latest) yield { type: 'thought', data: { content: latest.slice(-200) } };
    }
  }
  yield* filter.end();
}
