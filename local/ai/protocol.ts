/*
 * Zod schemas settle what the app may send to the assistant, and the types inferred from them are
 * shared with the code that answers. A route parses a body or query here first, so lengths, counts
 * and defaults hold from then on. `readQuestion` adds what its schema alone doesn't ask: the last
 * message must be the user's and keep to a tighter length.
 */
import { z } from 'zod';
import { Refusal } from '@/local/api/answers';

/** Characters of a question; a longer text belongs into a file. */
const LONGEST_QUESTION = 32_000;
/**
 * Also caps what a streamed answer stores, so a stored answer still fits when the app sends it
 * back within its chat.
 */
export const LONGEST_ANSWER = 100_000;
const MOST_SENT = 1000;

/**
 * Trimmed before it is measured, so an id of spaces alone counts as empty and is refused.
 */
const id = z.string().trim().min(1).max(100);

const attachment = z.object({
  url: z.string().max(2000),
  name: z.string().max(300).default('attachment'),
  contentType: z.string().max(100).default(''),
  size: z.number().nonnegative().optional(),
});
export type Attachment = z.infer<typeof attachment>;

const message = z.object({
  id: id.optional(),
  role: z.enum(['user', 'assistant']),
  content: z.string().max(LONGEST_ANSWER),
  isEdited: z.boolean().optional(),
  experimental_attachments: z.array(attachment).max(5).default([]),
});
export type Message = z.infer<typeof message>;

/**
 * An unknown or absent mode or language falls back instead of failing the request, while a bad
 * `modelId`, such as 0, refuses it.
 */
const question = z.object({
  messages: z.array(message).min(1).max(MOST_SENT),
  id,
  modelId: z.number().int().positive().optional(),
  mode: z.enum(['simple', 'deep']).catch('simple'),
  responseLanguage: z.enum(['zh', 'en']).catch('zh'),
  requestId: id.optional(),
});
export type Question = z.infer<typeof question>;

export function readQuestion(body: unknown): Question & { asked: Message } {
  const sent = question.parse(body);
  const asked = sent.messages.at(-1);
  if (asked?.role !== 'user') throw new Refusal(400, 'A question is missing');
  if (asked.content.length > LONGEST_QUESTION) {
    throw new Refusal(400, [
      'This question is too long. Send the text as a file.',
      '问题太长了，请把文字作为文件发送',
    ]);
  }
  return { ...sent, asked };
}

export const editForm = z.object({
  chatId: id,
  content: z.string().trim().min(1).max(LONGEST_QUESTION),
  requestId: id,
});
export const chatForm = z.object({ chatId: id });
export const sessionQuery = z.object({ id });

/**
 * A limit out of range isn't clamped: 500 exceeds the maximum of 100 and becomes 30, as does a
 * missing one.
 */
export const pageQuery = z.object({
  limit: z.coerce.number().int().min(1).max(100).catch(30),
  q: z.string().trim().max(200).default(''),
  starting_after: z.string().max(40).optional(),
});

export const shareForm = z.object({
  chatId: id,
  turns: z
    .array(
      z.object({
        q: z.string().max(LONGEST_QUESTION),
        a: z.string().trim().min(1).max(LONGEST_ANSWER),
        attachments: z.array(attachment).max(5).default([]),
      }),
    )
    .min(1)
    .max(100),
});
export type SharedTurn = z.infer<typeof shareForm>['turns'][number];

/** A piece of a streamed answer. */
export type AnswerPiece =
  | { type: 'response'; data: { content: string; isComplete?: boolean } }
  | { type: 'thought'; data: { content: string } }
  | { type: 'tool_start'; data: { toolName: string } }
  | { type: 'error'; data: { message: string } };

export const textPiece = (content: string): AnswerPiece => ({
  type: 'response',
  data: { content },
});
