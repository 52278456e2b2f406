import { expect, it } from 'vitest';
import { hostHook, provideHostHooks } from './hostHooks';

it('a screen that leaves takes back its own hooks and not those of the one that replaced it', () => {
  const [first, second] = [() => {}, () => {}];
  const leaveFirst = provideHostHooks({
    __onChatSearch: first,
    __onScanQRWalletAddressSuccess: first,
  });
  const leaveSecond = provideHostHooks({ __onChatSearch: second });
  leaveFirst();
  expect(hostHook('__onChatSearch')).toBe(second);
  expect(hostHook('__onScanQRWalletAddressSuccess')).toBeUndefined();
  leaveSecond();
  expect(hostHook('__onChatSearch')).toBeUndefined();
});
