/*
 * Checks how an answer is built from streamed text: `createEventReader` splits the text into
 * events, `processSseFrame` hands each to the handlers, and "enough" stops the reading. The last
 * test runs a history query against a stubbed `fetch` and checks the words that a user would see.
 */
import { expect, it, vi } from 'vitest';
import { errorText } from '@/foundation/errors/errorText';
import { queryClient } from '@/foundation/query/queryClient';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import { processSseFrame } from './answers';
import { chatHistoryQuery } from './history';
import { createEventReader, type ServerEvent } from '@/foundation/api/eventStream';

/**
 * Holds an id without data, JSON spread over two data lines with \r\n ends, a "[DONE]" under the
 * wrong event name, a complete piece that still has content, and text after the end.
 */
const STREAM = [
  ': hello\n\nid: 3\n\n',
  'data: {"type":"thought",\r\ndata: "data":{"content":"Hm"}}\r\n\r\n',
  'event: message\ndata: {"type":"response","data":{"content":"九点"}}\n\n',
  'event: message\ndata: [DONE]\n\n',
  'data: {"type":"response","data":{"content":"no","isComplete":true,"references":[' +
    '{"title":" ","url":" https://a.example/x "},{"url":"okx://pay"},{"url":"javascript:1"},{"title":"b"}]}}\n\n',
  'event: end\ndata: [DONE]\n\n',
  'data: {"type":"response","data":{"content":"late"}}\n\n',
].join('');

it('an answer is the same however its stream is cut, and ends at its end', () => {
  // Size 1 cuts within every \r\n and field name; the last size hands over the whole stream at
  // once.
  for (const size of [1, 2, 3, 7, 64, STREAM.length]) {
    const told: unknown[] = [];
    const to = {
      onDelta: (text: string) => void told.push(text),
      // Wrapped in an object, so that a thought can't pass for answer text in `told`.
      onThought: (text: string) => void told.push({ text }),
      onToolStart: vi.fn(),
      onReferences: (all: object[]) => void told.push(all),
    };
    const events = createEventReader((event) => processSseFrame(event, to));
    for (let at = 0; at < STREAM.length; at += size) {
      if (events.take(STREAM.slice(at, at + size)) === 'enough') break;
    }
    // The blank title gives way to the trimmed address, and the other three sources lack a web
    // address. "no" is missing from `told` because its piece is complete.
    const source = { title: 'https://a.example/x', url: 'https://a.example/x' };
    expect(told).toEqual([{ text: 'Hm' }, '九点', [source]]);
  }
});

it('an answer that is long enough is told no more of, nor any part of it twice', () => {
  const told: string[] = [];
  const events = createEventReader(({ data }) => {
    told.push(data);
    return told.length === 2 ? 'enough' : undefined;
  });
  // All three events come in one chunk, so the reader has to stop in the middle of it.
  events.take('data: 1\n\ndata: 2\n\ndata: 3\n\n');
  // Ending the reader must not bring out the third event either.
  events.end();
  expect(told).toEqual(['1', '2']);
});

it.each<[ServerEvent, string]>([
  [{ name: 'message', data: '{"type":"error","data":{"message":"No"}}' }, 'No'],
  [{ name: 'error', data: '{"data":{"error":"Why","message":"No"}}' }, 'Why'],
  [{ name: 'message', data: '{"type":"error","data":{}}' }, 'AI request failed'],
])('%j fails the answer', (event, message) => {
  const nobody = {
    onDelta: vi.fn(),
    onThought: vi.fn(),
    onToolStart: vi.fn(),
    onReferences: vi.fn(),
  };
  expect(() => processSseFrame(event, nobody)).toThrow(message);
  // The same event passes silently once its data can't be parsed, even under the name "error".
  expect(processSseFrame({ ...event, data: 'no JSON' }, nobody)).toBeUndefined();
});

it('a history that is asked for too often says so in the assistant’s words', async () => {
  currentAuthRef.current = { accessToken: 'token', im: { userId: 'me' } } as AuthData;
  window.__VORNA_APP_CONFIG__ = { CHAT_API_BASE_URL: 'https://ai.test' };
  vi.stubGlobal('fetch', async () => new Response('{"message":"Slow down"}', { status: 429 }));
  const error: unknown = await queryClient
    .fetchInfiniteQuery(chatHistoryQuery('gas'))
    .catch((failure: unknown) => failure);
  vi.unstubAllGlobals();
  // The server's own "Slow down" must not be what the user reads.
  expect(errorText(error, 'assets.loadFailed')).toBe('Too many requests. Try again shortly.');
});
