import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { RemoteImage } from './RemoteImage';

it('shows the stand-in without a network, and the picture when it is back', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const box = document.createElement('div');
  const shown = () => box.querySelector('img')?.getAttribute('src');
  await act(async () =>
    createRoot(box).render(<RemoteImage source="/maya.png" standIn="/somebody.png" />),
  );
  const fail = () => act(async () => box.querySelector('img')?.dispatchEvent(new Event('error')));
  await fail();
  expect(shown()).toBe('/somebody.png');
  await fail();
  expect(shown()).toBeNull();
  await act(async () => window.dispatchEvent(new Event('online')));
  expect(shown()).toBe('/maya.png');
});
