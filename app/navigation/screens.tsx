import type { ComponentType } from 'react';
import { hasDeveloperPages } from '@/foundation/config/appConfig';
import { setBuiltPages } from '@/foundation/navigation/builtPages';
import type { RouteName, Screens } from '@/foundation/navigation/routes';
import { whenOpened } from '@/foundation/navigation/whenOpened';
import { roomScreens } from '@/app/rooms';
import { NotBuiltScreen } from './NotBuiltScreen';

/** What the rooms have handed over; a route without a screen says so itself. */
const screens: Screens = {
  ...roomScreens,
  LegalWebView: whenOpened(async () => {
    const { LegalWebViewScreen } = await import('@/foundation/legal/LegalWebViewScreen');
    return LegalWebViewScreen;
  }),
  ...(hasDeveloperPages() && {
    Gallery: whenOpened(async () => (await import('@/foundation/ui/gallery/Gallery')).Gallery),
  }),
};

setBuiltPages(Object.keys(screens) as RouteName[]);

// The navigator takes screens of one type; that each fits its route has been checked above.
export const screenOf = (route: RouteName) =>
  (screens[route] ?? NotBuiltScreen) as ComponentType<object>;
