import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, onTestFinished, vi } from 'vitest';
import { WalletTokenLogo } from './WalletTokenLogo';

it('shows the letter without a network, and the logo when it is back', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  vi.useFakeTimers();
  const asked = vi.spyOn(globalThis, 'fetch').mockReturnValue(new Promise(() => {}));
  onTestFinished(() => {
    asked.mockRestore();
    vi.useRealTimers();
  });
  const box = document.createElement('div');
  const picture = () => box.querySelector('img');
  document.body.append(box);
  const token = {
    chainId: '4711',
    tokenAddress: '0xc0',
    logoUrl: 'https://files.example/coin.png',
  };
  await act(async () => createRoot(box).render(<WalletTokenLogo {...token} symbol="COIN" />));
  const first = picture()?.getAttribute('src');
  const isLetterSeen = () => {
    const letter = [...box.querySelectorAll('*')].findLast((one) => one.textContent === 'C');
    return letter !== undefined && getComputedStyle(letter).opacity !== '0';
  };
  expect(first).toBeTruthy();
  for (let left = 3; left > 0; left -= 1) await act(() => vi.advanceTimersByTimeAsync(6000));
  expect(picture()).toBeNull();
  await act(async () => window.dispatchEvent(new Event('online')));
  expect(picture()?.getAttribute('src')).toBe(first);
  expect(isLetterSeen()).toBe(true);
  await act(async () => picture()?.dispatchEvent(new Event('load')));
  expect(isLetterSeen()).toBe(false);
});

it('shows the letter of a token for which nobody knows a logo', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const box = document.body.appendChild(document.createElement('div'));
  const token = { chainId: '4711', tokenAddress: '0xc0', logoUrl: null };
  await act(async () => createRoot(box).render(<WalletTokenLogo {...token} symbol="FRZ" />));
  const letter = [...box.querySelectorAll('*')].findLast((one) => one.textContent === 'F');
  expect(letter && getComputedStyle(letter).opacity).not.toBe('0');
});
