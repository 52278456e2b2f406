import type { ComponentType } from 'react';
import { hasDeveloperPages } from '@/foundation/config/appConfig';
import type { RouteName, Screens } from '@/foundation/navigation/routes';
import { lazyScreen } from '@/foundation/navigation/lazyScreen';
import { roomScreens } from '@/app/rooms';
import { withBoundary } from './withBoundary';

/** All pages of the app, by their routes. */
const screens: Screens = {
  ...roomScreens,
  LegalWebView: lazyScreen(async () => {
    const { LegalWebViewScreen } = await import('@/foundation/legal/LegalWebViewScreen');
    return LegalWebViewScreen;
  }),
  ...(hasDeveloperPages() && {
    Gallery: lazyScreen(async () => (await import('@/foundation/ui/gallery/Gallery')).Gallery),
  }),
};

// The navigator needs screens of one type; whether each fits its route is checked above.
const guarded = new Map(
  Object.entries(screens).map(([name, Screen]) => [
    name,
    withBoundary(Screen as ComponentType<object>),
  ]),
);

export function screenOf(route: RouteName): ComponentType<object> {
  const Screen = guarded.get(route);
  if (!Screen) throw new Error(`No room has the page ${route}`);
  return Screen;
}
