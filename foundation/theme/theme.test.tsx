import { act } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { keyValue } from '@/platform/storage/keyValue';
import { ThemeProvider } from './ThemeProvider';
import { commonStylesFor } from './commonStyles';
import { useAppTheme, type ThemeState } from './theme';

let root: Root;
let seen: ThemeState[] = [];

function Screen(_: { text: string }) {
  seen.push(useAppTheme());
  return null;
}

async function draw(text = '') {
  await act(async () =>
    root.render(
      <ThemeProvider>
        <Screen text={text} />
      </ThemeProvider>,
    ),
  );
  return latest();
}

function latest(): ThemeState {
  const state = seen.at(-1);
  if (!state) throw new Error('nothing was drawn');
  return state;
}

beforeEach(() => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  root = createRoot(document.createElement('div'));
});
afterEach(async () => {
  await act(async () => root.unmount());
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  localStorage.clear();
  seen = [];
});

it.each([
  ['dark', 'dark', 'dark'],
  ['blue', 'system', 'light'],
])('a stored choice of "%s" starts as "%s", drawn %s', async (stored, preference, scheme) => {
  localStorage.setItem('vorna_theme_preference', stored);
  expect(await draw()).toMatchObject({ preference, resolvedScheme: scheme });
});

it('screens keep the same theme and styles until the scheme changes', async () => {
  const first = await draw('a');
  const second = await draw('b');
  expect(second.theme).toBe(first.theme);
  expect(commonStylesFor(second.theme)).toBe(commonStylesFor(first.theme));

  await act(async () => latest().setPreference('dark'));
  expect(latest().theme.v9.bgPage).toBe('#181A1F');
  expect(commonStylesFor(latest().theme)).not.toBe(commonStylesFor(first.theme));
});

it('a choice made before the stored one arrives stays, kept on the device or not', async () => {
  let answer = (_: string | null) => {};
  vi.spyOn(keyValue, 'getItem').mockReturnValue(new Promise((resolve) => (answer = resolve)));
  vi.spyOn(keyValue, 'setItem').mockRejectedValue(new Error('full'));
  await draw();
  await act(async () => void latest().setPreference('dark'));
  await act(async () => answer('light'));
  expect(latest().preference).toBe('dark');
});
