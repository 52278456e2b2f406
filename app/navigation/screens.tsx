import type { ComponentType } from 'react';
import { chatScreens } from '@/chat/screens';
import { redpacketScreens } from '@/redpacket/screens';
import { settingsScreens } from '@/settings/screens';
import { socialScreens } from '@/social/screens';
import { hasDeveloperPages } from '@/foundation/config/appConfig';
import { walletScreens } from '@/wallet/screens/screens';
import { setBuiltPages } from '@/foundation/navigation/builtPages';
import type { RouteName, Screens } from '@/foundation/navigation/routes';
import { whenOpened } from '@/foundation/navigation/whenOpened';
import { NotBuiltScreen } from './NotBuiltScreen';

/** What the rooms have handed over; a route without a screen says so itself. */
const screens: Screens = {
  ...chatScreens,
  ...socialScreens,
  ...settingsScreens,
  ...walletScreens,
  ...redpacketScreens,
  LegalWebView: whenOpened(async () => {
    const { LegalWebViewScreen } = await import('@/foundation/legal/LegalWebViewScreen');
    return LegalWebViewScreen;
  }),
  ...(hasDeveloperPages() && {
    Gallery: whenOpened(async () => (await import('@/foundation/ui/gallery/Gallery')).Gallery),
  }),
};

/** Rooms that are a tab of their own; the bar shows those that are here. */
export const tabScreens: { DiscoverTab?: ComponentType; LiveTab?: ComponentType } = {};

setBuiltPages(Object.keys(screens) as RouteName[]);

// The navigator takes screens of one type; that each fits its route has been checked above.
export const screenOf = (route: RouteName) =>
  (screens[route] ?? NotBuiltScreen) as ComponentType<object>;
