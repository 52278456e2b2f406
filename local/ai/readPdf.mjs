// The words of a PDF file, read beside the services: a file that never ends, or takes all memory, ends alone.
import { parentPort, workerData } from 'node:worker_threads';

// Node.js 20 lacks it, and the reader needs it as soon as it loads.
Promise.withResolvers ??= function withResolvers() {
  const parts = {};
  parts.promise = new this((resolve, reject) => Object.assign(parts, { resolve, reject }));
  return parts;
};
const { getDocument, VerbosityLevel } = await import('pdfjs-dist/legacy/build/pdf.mjs');

const { bytes, longest } = workerData;
const file = await getDocument({
  data: new Uint8Array(bytes),
  isEvalSupported: false,
  disableFontFace: true,
  useSystemFonts: false,
  verbosity: VerbosityLevel.ERRORS,
}).promise;
let text = '';
for (let number = 1; number <= file.numPages && text.length < longest; number += 1) {
  const page = await file.getPage(number);
  const { items } = await page.getTextContent();
  text += `${items.map(({ str = '', hasEOL }) => str + (hasEOL ? '\n' : '')).join('')}\n\n`;
}
parentPort.postMessage({ pageCount: file.numPages, text: text.slice(0, longest) });
