import { isForReader } from '@/foundation/errors/errorText';
import { language } from '@/foundation/i18n/language';
import type { Phrase } from '@/foundation/i18n/texts';
import { accessToken } from '@/foundation/session/accessToken';
import { openTextStream } from '@/platform/streams/textStream';
import { apiError, ApiError } from './apiError';
import { errorFromAnswer } from './client';
import { mergeUserCenterHeaders } from './headers';
import { readAnswer, withinTime, type Answer } from './transport';

export interface ServerEvent {
  name: string;
  data: string;
}

/** An event that never ends would fill the memory. */
const LONGEST_EVENT = 1_000_000;

function readEvent(frame: string): ServerEvent | undefined {
  let name = 'message';
  const data: string[] = [];
  for (const line of frame.split(/\r?\n/)) {
    if (line.startsWith('event:')) name = line.slice(6).trim();
    else if (line.startsWith('data:')) data.push(line.slice(5).trimStart());
  }
  return data.some(Boolean) ? { name, data: data.join('\n') } : undefined;
}

/** Reads a stream of events in pieces of any size, and passes on each event once it is complete. */
export function createEventReader(onEvent: (event: ServerEvent) => 'enough' | void) {
  let rest = '';
  const tell = (frame: string) => {
    const event = readEvent(frame);
    return event && onEvent(event);
  };
  return {
    take(piece: string): 'enough' | void {
      // The part searched before has no blank line, but may end within one.
      const seen = Math.max(0, rest.length - 3);
      rest += piece;
      const blank = /\r?\n\r?\n/g;
      blank.lastIndex = seen;
      let begin = 0;
      for (let found = blank.exec(rest); found; found = blank.exec(rest)) {
        if (tell(rest.slice(begin, found.index)) === 'enough') {
          rest = '';
          return 'enough';
        }
        begin = blank.lastIndex;
      }
      rest = rest.slice(begin);
      if (rest.length > LONGEST_EVENT) throw apiError(-1, 'failure.unreadable');
    },
    /** The last event counts also without the blank line behind it. */
    end: () => void (rest.trim() && tell(rest)),
  };
}

/** A code or the name of a status, such as "Bad Request", which some services send beside their reason. */
const STATUS_NAME = /^([\w-]+|([A-Z][a-z]+ ?)+)$/;

const isReason = (said: unknown): said is string =>
  typeof said === 'string' && isForReader(said, language.get()) && !STATUS_NAME.test(said.trim());

/** Such a service says why under `error`, else under `message`, or in plain words. */
function readRefusal(status: number, text: string): Answer {
  const answer = readAnswer({ status, text });
  const { error, message } = answer.body;
  // A page, half a record or the bare name of the status comes from elsewhere.
  const isPlain = /^[^<{]+$/.test(text.trim()) && !STATUS_NAME.test(text.trim());
  if (status === 400 && answer.isOfFront && isPlain)
    return { ...answer, body: { message: text }, isOfFront: false };
  return typeof message === 'string' && isReason(error)
    ? { ...answer, body: { ...answer.body, message: error } }
    : answer;
}

interface EventCall {
  base: string;
  failed: Phrase;
  signal: AbortSignal;
  /** For the whole answer, however much of it has come. */
  limitMs: number;
  onEvent(event: ServerEvent): 'enough' | void;
}

/** Sends something whose answer comes event by event, until it ends or there is enough of it. */
export async function postForEvents(path: string, sent: object, call: EventCall): Promise<void> {
  const { base, failed, signal, limitMs, onEvent } = call;
  const token = accessToken();
  const events = createEventReader(onEvent);
  const headers = {
    ...mergeUserCenterHeaders(path, token),
    'Content-Type': 'application/json',
    Accept: 'text/event-stream',
  };
  const request = { url: base + path, headers, body: JSON.stringify(sent), onText: events.take };
  const open = (limit: AbortSignal) => openTextStream({ ...request, signal: limit });
  const { status, refusal } = await withinTime(limitMs, 'answer timeout', open, signal).catch(
    (error: unknown) => {
      // All other failures of a stream come from the network.
      throw error instanceof ApiError || signal.aborted ? error : apiError(0, failed);
    },
  );
  if (status < 200 || status > 299) {
    throw errorFromAnswer(readRefusal(status, refusal), failed, token);
  }
  events.end();
}
