/*
 * Turns the events of a streamed answer into calls to the caller's handlers. `processSseFrame`
 * parses the data, checks it against `piece` and then reports thoughts, tools, sources or text; it
 * keeps no state between events. Its result tells the stream whether to stop, and a reported
 * failure is thrown as an `ApiError`.
 */
import * as z from 'zod/mini';
import { flag, listOf, transformed, readAs, text } from '@/foundation/schemas/schemas';
import type { ServerEvent } from '@/foundation/api/eventStream';
import { ApiError } from '@/foundation/api/apiError';
import { isWebAddress } from './assistantCalls';

/** A source that stands under an answer. */
export interface ChatApiReference {
  title: string;
  url: string;
}

/**
 * Gives a list of one or none, which `references` flattens, so a source without a web address
 * simply disappears.
 */
const maybeReference = transformed(z.object({ title: text, url: text }), ({ title, url }) => {
  const address = url.trim();
  return isWebAddress(address) ? [{ title: title.trim() || address, url: address }] : [];
});
export const references = transformed(listOf(maybeReference), (all): ChatApiReference[] =>
  all.flat(),
);

const piece = z.object({
  type: text,
  data: z.catch(
    z.object({
      content: text,
      isComplete: flag,
      references,
      toolName: text,
      error: text,
      message: text,
    }),
    { content: '', isComplete: false, references: [], toolName: '', error: '', message: '' },
  ),
});

export interface ChatStreamHandlers {
  /** "enough" ends the answer. */
  onDelta(text: string): 'enough' | void;
  onThought(text: string): void;
  onToolStart(toolName: string): void;
  onReferences(references: ChatApiReference[]): void;
}

/**
 * Undefined stands for data that isn't JSON; `piece` rejects it and the event is skipped.
 */
function parsed(data: string): unknown {
  try {
    return JSON.parse(data);
  } catch {
    return undefined;
  }
}

/** Passes an event of an answer to its handler; an event that reports a failure makes this fail with its message. */
export function processSseFrame(
  { name, data }: ServerEvent,
  to: ChatStreamHandlers,
): 'enough' | void {
  if (name === 'end' && data === '[DONE]') return 'enough';
  const read = readAs(piece, parsed(data));
  if (!read) return;
  const { type, data: said } = read;
  if (name === 'error' || type === 'error') {
    const serverText = said.error || said.message || said.content || undefined;
    // Without the explicit reason, the code 502 would count as "serverFailed".
    throw new ApiError(502, serverText ?? 'AI request failed', { reason: 'refused', serverText });
  }
  if (type === 'thought') to.onThought(said.content);
  if (type === 'tool_start') to.onToolStart(said.toolName);
  if (type !== 'response') return;
  if (said.references.length > 0) to.onReferences(said.references);
  // A complete piece has its content left out; for others, "enough" from the handler is passed
  // back to the stream.
  return said.isComplete || !said.content ? undefined : to.onDelta(said.content);
}
