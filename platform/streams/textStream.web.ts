/*
 * Posts with the browser's `fetch` and hands the answer on until the caller has enough; a refusal
 * is read whole.
 */
import type { OpenTextStream } from './textStream.types';

export const openTextStream: OpenTextStream = async ({ url, headers, body, signal, onText }) => {
  const answer = await fetch(url, { method: 'POST', headers, body, signal });
  const { status } = answer;
  if (!answer.ok) return { status, refusal: await answer.text() };
  // The decoder keeps a character whose bytes are split between two pieces until it is complete.
  const reader = answer.body?.pipeThrough(new TextDecoderStream()).getReader();
  for (;;) {
    const piece = await reader?.read();
    if (!piece || piece.done) break;
    if (onText(piece.value) === 'enough') {
      await reader?.cancel();
      break;
    }
  }
  return { status, refusal: '' };
};
