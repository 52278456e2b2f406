/*
 * Posts a request and hands the answer's text to `onText` piece by piece while it arrives. Once
 * the request is under way, success, refusal, failure and abort all finish through `end`, where
 * the first one settles the promise and later ones are ignored.
 */
import type { OpenTextStream } from './textStream.types';

const aborted = () => Object.assign(new Error('Aborted'), { name: 'AbortError' });

/** The phone's `fetch` gives an answer only once it is whole; the older request tells of its parts. */
export const openTextStream: OpenTextStream = ({ url, headers, body, signal, onText }) =>
  new Promise((resolve, reject) => {
    if (signal.aborted) return reject(aborted());
    const request = new XMLHttpRequest();
    let read = 0;
    let isOver = false;
    const end = (settle: () => void) => {
      if (isOver) return;
      isOver = true;
      signal.removeEventListener('abort', stop);
      settle();
      request.abort();
    };
    const stop = () => end(() => reject(aborted()));
    const takeOn = () => {
      const { status, responseText } = request;
      // A refusal's body never reaches `onText`; `onload` returns it whole as `refusal`.
      if (isOver || status < 200 || status > 299) return;
      // `responseText` holds everything received so far: with 5 characters read and 8 present,
      // only the last 3 are passed on.
      const piece = responseText.slice(read);
      read = responseText.length;
      if (piece && onText(piece) === 'enough') end(() => resolve({ status, refusal: '' }));
    };
    signal.addEventListener('abort', stop);
    request.open('POST', url);
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value);
    request.onprogress = takeOn;
    request.onerror = () => end(() => reject(new TypeError('Network request failed')));
    request.onload = () => {
      // Delivers what came after the last progress event, before the promise resolves.
      takeOn();
      const { status, responseText } = request;
      const isFine = status >= 200 && status < 300;
      end(() => resolve({ status, refusal: isFine ? '' : responseText }));
    };
    request.send(body);
  });
