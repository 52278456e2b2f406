import { lazy, Suspense, type ComponentType } from 'react';
import { chatScreens } from '@/chat/screens';
import { settingsScreens } from '@/settings/screens';
import { setBuiltPages } from '@/foundation/navigation/builtPages';
import type {
  ChatOverlayRoutes,
  ChatTabRoutes,
  ContactsRoutes,
  ProfileRoutes,
  RootStackParamList,
} from '@/foundation/navigation/routes.types';
import { LoadingState } from '@/foundation/ui/EmptyState';
import { NotBuiltScreen } from './NotBuiltScreen';

export type RouteName =
  | keyof RootStackParamList
  | keyof ChatTabRoutes
  | keyof ChatOverlayRoutes
  | keyof ContactsRoutes
  | keyof ProfileRoutes
  | 'DiscoverHome'
  | 'LiveHome';

// The navigator hands each screen its own parameters; the screen's own types say which.
// eslint-disable-next-line @typescript-eslint/no-explicit-any
type AnyScreen = ComponentType<any>;

/** Loads a screen's code when it is opened for the first time. */
function whenOpened(load: () => Promise<AnyScreen>): AnyScreen {
  const Screen = lazy(async () => ({ default: await load() }));
  return function LazyScreen(props: object) {
    return (
      <Suspense fallback={<LoadingState />}>
        <Screen {...props} />
      </Suspense>
    );
  };
}

/** What the rooms have handed over; a route without a screen says so itself. */
const screens: Partial<Record<RouteName, AnyScreen>> = {
  ...chatScreens,
  ...settingsScreens,
  LegalWebView: whenOpened(async () => {
    const { LegalWebViewScreen } = await import('@/foundation/legal/LegalWebViewScreen');
    return LegalWebViewScreen;
  }),
  ...(__DEV__ && {
    Gallery: whenOpened(async () => (await import('@/foundation/ui/Gallery')).Gallery),
  }),
};

setBuiltPages(Object.keys(screens));

export const screenOf = (route: RouteName): AnyScreen => screens[route] ?? NotBuiltScreen;
