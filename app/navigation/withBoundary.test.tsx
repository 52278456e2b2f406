import { NavigationContext } from '@react-navigation/native';
import { act, type ContextType } from 'react';
import { createRoot } from 'react-dom/client';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { expect, it, vi } from 'vitest';
import { MessageBoundary } from '@/chat/messages/MessageBoundary';
import { withBoundary } from './withBoundary';

vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

function Poisoned(): never {
  throw new Error('half a character');
}
const PoisonedPage = withBoundary(Poisoned);
const navigation = { canGoBack: () => true, setOptions() {} } as unknown as ContextType<
  typeof NavigationContext
>;

it.each([
  [
    'a message',
    <MessageBoundary key="">
      <Poisoned />
    </MessageBoundary>,
  ],
  ['a page', <PoisonedPage key="" />],
])('%s that can not be drawn says so, and leaves what lies beside it', async (_what, poisoned) => {
  vi.spyOn(console, 'error').mockReturnValue();
  const place = document.createElement('div');
  const root = createRoot(place);
  await act(async () =>
    root.render(
      <SafeAreaInsetsContext value={{ top: 0, bottom: 0, left: 0, right: 0 }}>
        <NavigationContext value={navigation}>
          {poisoned}
          See you at nine
        </NavigationContext>
      </SafeAreaInsetsContext>,
    ),
  );
  expect(place.textContent).toMatch(/.{10}See you at nine$/);
  await act(async () => root.unmount());
});
