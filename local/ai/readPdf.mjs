// The words of a PDF file, read in a process of its own: a file that never ends, or takes all memory, ends alone.
import { isMainThread, parentPort, Worker, workerData } from 'node:worker_threads';

const LOOK_EVERY_MS = 20;

/** Watches the memory and the work while another thread reads the file, which can't be interrupted from within. */
function readBeside({ mostMemory, mostWorkMs, ...file }) {
  const reader = new Worker(new URL(import.meta.url), { workerData: file });
  reader.once('message', (read) => process.send(read, () => process.exit()));
  reader.once('error', () => process.exit(1));
  setInterval(() => {
    const { user, system } = process.cpuUsage();
    const isOver = process.memoryUsage.rss() > mostMemory || user + system > mostWorkMs * 1000;
    if (isOver) process.exit(1);
  }, LOOK_EVERY_MS);
}

async function read({ bytes, longest }) {
  // Node.js 20 lacks `Promise.withResolvers`, and the reader needs it as soon as it loads.
  Promise.withResolvers ??= function withResolvers() {
    const parts = {};
    parts.promise = new this((resolve, reject) => Object.assign(parts, { resolve, reject }));
    return parts;
  };
  const { getDocument, VerbosityLevel } = await import('pdfjs-dist/legacy/build/pdf.mjs');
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
  return { pageCount: file.numPages, text: text.slice(0, longest) };
}

if (isMainThread) {
  process.once('message', readBeside);
  process.once('disconnect', () => process.exit());
} else {
  parentPort.postMessage(await read(workerData));
}
