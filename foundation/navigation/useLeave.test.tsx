import {
  createNavigationContainerRef,
  NavigationContainer,
  StackActions,
} from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, useEffect } from 'react';
import { createRoot } from 'react-dom/client';
import { expect, it, vi } from 'vitest';
import { useLeave } from './useLeave';

const Stack = createNativeStackNavigator();
const navigation = createNavigationContainerRef();
const names = () => navigation.getRootState()?.routes.map(({ name }) => name);

let leaveEditor = () => {};
function Editor() {
  const leave = useLeave();
  useEffect(() => void (leaveEditor = leave));
  return null;
}
const Page = () => null;

it('takes its own page away, wherever its reader is by then', async () => {
  vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
  const root = createRoot(document.createElement('div'));
  const go = (step: () => void) => act(async () => step());
  await go(() =>
    root.render(
      <NavigationContainer ref={navigation}>
        <Stack.Navigator>
          <Stack.Screen name="Home" component={Page} />
          <Stack.Screen name="Editor" component={Editor} />
          <Stack.Screen name="Chat" component={Page} />
        </Stack.Navigator>
      </NavigationContainer>,
    ),
  );
  await go(() => navigation.dispatch(StackActions.push('Editor')));
  await go(() => navigation.dispatch(StackActions.push('Chat')));
  await go(leaveEditor);
  expect(names()).toEqual(['Home', 'Chat']);
  // It is gone already: nobody else's page goes in its place.
  await go(leaveEditor);
  expect(names()).toEqual(['Home', 'Chat']);
  await go(() => root.unmount());
});
