/*
 * Builds the HTML page for a shared replay as one string, or a notice when there is none. Titles,
 * host names and links go through escaped, while WORDS and STYLE go in as they are and must stay
 * valid markup. The button leads straight into the app on a phone, and elsewhere through a page of
 * appOrigin that gets the app link as a parameter.
 */
import type { LocalSettings } from '@/local/settings';

interface SharedReplay {
  id: string;
  title: string;
  host: string;
  coverUrl: string | null;
}

const WORDS = {
  en: {
    open: 'Watch in Vorna',
    tag: 'Live replay',
    gone: 'This replay is no longer available',
    why: 'It has expired, or its host has removed it.',
  },
  zh: {
    open: '在 Vorna 中观看',
    tag: '直播回放',
    gone: '该回放已不可观看',
    why: '回放已到期，或已被主播删除。',
  },
};

const STYLE = `
  :root { color-scheme: light dark }
  body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #F5F6F8;
    color: #14181F; font: 16px/22px system-ui, sans-serif }
  main { box-sizing: border-box; width: min(100%, 400px); padding: 24px; text-align: center }
  img, .cover { display: block; width: 100%; aspect-ratio: 16 / 9; object-fit: cover; border-radius: 16px;
    background: linear-gradient(135deg, #0067FE, #66AFFF) }
  h1 { margin: 16px 0 4px; font-size: 20px; line-height: 26px; overflow-wrap: anywhere }
  p { margin: 0 0 20px; color: #667085 }
  a { display: block; padding: 13px; border-radius: 12px; background: #0067FE; color: #FFF;
    font-weight: 600; text-decoration: none }
  @media (prefers-color-scheme: dark) { body { background: #181A1F; color: #F3F4F6 } p { color: #9CA3AF } }
`;

/**
 * Covers both kinds of quotes, so the result fits into attributes as well as text: a double quote
 * becomes &#34;.
 */
const escaped = (text: string) =>
  text.replace(/[&<>"']/g, (letter) => `&#${letter.codePointAt(0)};`);

/** The web page of a shared replay: its title and cover, and a link that opens it in the app. */
export function sharePage(
  { appOrigin }: LocalSettings,
  replay: SharedReplay | undefined,
  { isChinese, isPhone }: { isChinese: boolean; isPhone: boolean },
): string {
  const words = WORDS[isChinese ? 'zh' : 'en'];
  const title = replay ? replay.title : words.gone;
  // Without a picture an empty block keeps its place and shows the gradient from STYLE.
  const cover = replay?.coverUrl
    ? `<img alt="" src="${escaped(replay.coverUrl)}">`
    : '<div class="cover"></div>';
  const link = `vorna://replay/${encodeURIComponent(replay?.id ?? '')}`;
  // The link is encoded a second time because it is a query value here: an id "a b" is a%20b in
  // the link and a%2520b in the parameter.
  const way = isPhone ? link : `${appOrigin}/return.html?link=${encodeURIComponent(link)}`;
  const body = replay
    ? `${cover}<h1>${escaped(title)}</h1><p>${escaped(`${words.tag} · ${replay.host}`)}</p>` +
      `<a href="${escaped(way)}">${words.open}</a>`
    : `<h1>${words.gone}</h1><p>${words.why}</p>`;
  return (
    `<!doctype html><html lang="${isChinese ? 'zh' : 'en'}"><head><meta charset="utf-8">` +
    `<meta name="viewport" content="width=device-width, initial-scale=1">` +
    `<title>${escaped(title)}</title><style>${STYLE}</style></head><body><main>${body}</main></body></html>`
  );
}
