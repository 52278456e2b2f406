import { expect, it, vi } from 'vitest';
import { openLink } from './openLink';

it.each([
  'javascript:alert(1)',
  ' JavaScript:alert(1)',
  'java\tscript:alert(1)',
  'data:text/html,x',
])('never opens %j inside the page', async (link) => {
  const open = vi.spyOn(window, 'open');
  const click = vi.spyOn(HTMLAnchorElement.prototype, 'click');
  expect(await openLink(link)).toBe(false);
  expect([open.mock.calls, click.mock.calls]).toEqual([[], []]);
});
