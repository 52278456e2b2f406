import DOMPurify from 'dompurify';
import { receiveArticles, tellApp } from './connection';
import type { ShownArticle } from './protocol';

const KEPT =
  'p h1 h2 h3 h4 h5 h6 ul ol li table thead tbody tr th td strong b em i u s sub sup br hr blockquote pre code figure figcaption img a span div';
/** No address but that of a picture: nothing in it leads anywhere. */
const ATTRIBUTES = ['src', 'alt', 'title', 'colspan', 'rowspan'];

function draw({ html, look }: ShownArticle): void {
  for (const [name, value] of Object.entries(look)) {
    document.documentElement.style.setProperty(`--${name}`, value);
  }
  const content: DocumentFragment | null = DOMPurify.sanitize(html, {
    ALLOWED_TAGS: KEPT.split(' '),
    ALLOWED_ATTR: ATTRIBUTES,
    ALLOW_DATA_ATTR: false,
    ALLOW_ARIA_ATTR: false,
    RETURN_DOM_FRAGMENT: true,
  });
  document.body.replaceChildren(content ?? '');
}

// Pictures come later and make it longer.
new ResizeObserver(() =>
  tellApp({ type: 'height', height: Math.ceil(document.body.getBoundingClientRect().height) }),
).observe(document.body);

receiveArticles(draw);
