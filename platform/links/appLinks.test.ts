/*
 * Posts one link from each of four origins to the window, and expects the listener to get the
 * first two, in order.
 */
import { expect, it, onTestFinished } from 'vitest';
import { onAppLink } from './appLinks';

it('hears links of its own windows and of the wallets’ pages, and of no other page', () => {
  window.__VORNA_APP_CONFIG__ = { WEB_LOGIN_BASE_URL: 'https://pages.example/vorna' };
  onTestFinished(() => void delete window.__VORNA_APP_CONFIG__);
  const heard: string[] = [];
  onTestFinished(onAppLink((link) => heard.push(link)));
  // A browser reports the text 'null' as the origin of pages that have none of their own, such as
  // sandboxed frames.
  const origins = [window.location.origin, 'https://pages.example', 'https://evil.example', 'null'];
  for (const origin of origins) {
    const data = `vorna://okx/sign?from=${origin}`;
    window.dispatchEvent(new MessageEvent('message', { data, origin }));
  }
  expect(heard).toEqual(origins.slice(0, 2).map((origin) => `vorna://okx/sign?from=${origin}`));
});
