import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, readdirSync, writeFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { dirname, join } from 'node:path';
import { root } from './run.mjs';

const folder = join(root, 'platform', 'documents', 'page');

/** The data that Asian and scanned PDF files need besides the library itself. */
const ENCODINGS =
  /^(Uni(GB|CNS|JIS|KS)-(UCS2|UTF16)-|GBK|GB-|GBpc|ETen-B5|B5pc|90ms-RKSJ|KSCms-UHC|Adobe-\w+-UCS2)/;
function pdfData() {
  const library = dirname(createRequire(import.meta.url).resolve('pdfjs-dist/package.json'));
  const encodings = readdirSync(join(library, 'cmaps')).filter((name) => ENCODINGS.test(name));
  const files = [
    ...['jbig2.wasm', 'openjpeg.wasm'].map((name) => ['wasm', name]),
    ...encodings.map((name) => ['cmaps', name]),
  ];
  return Object.fromEntries(
    files.map(([part, name]) => [name, readFileSync(join(library, part, name), 'base64')]),
  );
}

/** "code:" imports a module with all it needs as a text, "data:pdf" the files above. */
const texts = {
  name: 'texts',
  setup(building) {
    building.onResolve({ filter: /^(code|data):/ }, async ({ path, resolveDir }) => {
      if (path === 'data:pdf') return { path, namespace: 'data' };
      const module = path.slice('code:'.length);
      const file = await building.resolve(module, { resolveDir, kind: 'import-statement' });
      return { path: file.path, namespace: 'code' };
    });
    building.onLoad({ filter: /.*/, namespace: 'data' }, () => ({
      contents: JSON.stringify(pdfData()),
      loader: 'json',
    }));
    building.onLoad({ filter: /.*/, namespace: 'code' }, async ({ path }) => ({
      contents: await bundled(path),
      loader: 'text',
    }));
  },
};

async function bundled(file) {
  // Loaded here, since this module is read before anything is installed.
  const { build } = await import('esbuild');
  const { outputFiles } = await build({
    entryPoints: [file],
    bundle: true,
    minify: true,
    write: false,
    format: 'iife',
    target: 'chrome100',
    platform: 'browser',
    legalComments: 'none',
    plugins: [texts],
  });
  return outputFiles[0].text;
}

const hash = (text) => `'sha256-${createHash('sha256').update(text).digest('base64')}'`;

/** Articles may contain pictures from any host; documents contain their own. */
const PICTURES = 'img-src https: http://localhost:* data:';

async function makePage(name, style, { alsoRuns = '', pictures = 'img-src blob:' } = {}) {
  const script = (await bundled(join(folder, `${name}.ts`))).replaceAll('</script', '<\\/script');
  const policy = [
    "default-src 'none'",
    `script-src ${hash(script)}${alsoRuns}`,
    'worker-src blob:',
    pictures,
    `style-src-elem ${hash(style)}`,
    "style-src-attr 'none'",
    'font-src blob: data:',
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ');
  const html = `<!doctype html><html><head><meta charset="utf-8"><meta http-equiv="Content-Security-Policy" content="${policy}"><meta name="referrer" content="no-referrer"><meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=5"><title>Document</title><style>${style}</style></head><body><script>${script}</script></body></html>`;
  const made = join(folder, 'made', `${name}.html`);
  // Not written when nothing has changed, since the app's build compares the age of files.
  if (!existsSync(made) || readFileSync(made, 'utf8') !== html) writeFileSync(made, html);
}

/** Makes the pages that show documents, articles and animations, each one file that needs nothing else. */
export async function makeDocumentPages() {
  mkdirSync(join(folder, 'made'), { recursive: true });
  const sheet = (name) => readFileSync(join(folder, name), 'utf8');
  const on = (background) => `${sheet('page.css')}body { background: ${background}; }`;
  await Promise.all([
    makePage('document', on('#fff')),
    makePage('pdf', on('#111827'), { alsoRuns: " 'wasm-unsafe-eval'" }),
    makePage('article', sheet('article.css'), { pictures: PICTURES }),
    makePage('animation', sheet('animation.css')),
  ]);
}
