import { StatusBar } from 'expo-status-bar';
import type { ComponentProps } from 'react';
import { theme, ThemeContext, useAppTheme } from '@/foundation/theme/theme';
import { Page } from '@/foundation/ui/page/Page';

/** A moderation page. Always in light colours, as notices have to look the same for everybody. */
export function AppealPage(props: ComponentProps<typeof Page>) {
  const { setPreference } = useAppTheme();
  return (
    <ThemeContext value={{ theme, preference: 'light', resolvedScheme: 'light', setPreference }}>
      <StatusBar style="dark" />
      <Page {...props} />
    </ThemeContext>
  );
}
