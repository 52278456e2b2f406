import type { ComponentType } from 'react';
import { useTexts } from '@/foundation/i18n/texts';
import { Boundary } from '@/foundation/ui/Boundary';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Page } from '@/foundation/ui/page/Page';

/** Catches errors of a page, so that the user can still go back. */
export function withBoundary(Screen: ComponentType<object>): ComponentType<object> {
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
