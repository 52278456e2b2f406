import type { ComponentType } from 'react';
import { hasDeveloperPages } from '@/foundation/config/appConfig';
import type { RouteName, Screens } from '@/foundation/navigation/routes';
import { whenOpened } from '@/foundation/navigation/whenOpened';
import { roomScreens } from '@/app/rooms';
import { useTexts } from '@/foundation/i18n/texts';
import { Boundary } from '@/foundation/ui/Boundary';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Page } from '@/foundation/ui/page/Page';

/** What the rooms have handed over. */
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

/** One page that breaks leaves the way back. */
function withBoundary(Screen: ComponentType<object>): ComponentType<object> {
  return function GuardedScreen(props) {
    const t = useTexts();
    return (
      <Boundary
        instead={(_error, again) => (
          <Page title="">
            <EmptyState
              icon="alert-circle-outline"
              title={t('shell.errorTitle')}
              action={{ label: t('shell.errorRetry'), onPress: again }}
            />
          </Page>
        )}
      >
        <Screen {...props} />
      </Boundary>
    );
  };
}

// The navigator takes screens of one type; that each fits its route has been checked above.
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
