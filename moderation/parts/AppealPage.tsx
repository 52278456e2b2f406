import { StatusBar } from 'expo-status-bar';
import type { ComponentProps } from 'react';
import { theme, ThemeContext, useAppTheme } from '@/foundation/theme/theme';
import { Page } from '@/foundation/ui/page/Page';

/** Letters of this kind look the same to everybody: dark on light, whatever the app wears. */
export function AppealPage(props: ComponentProps<typeof Page>) {
  const { setPreference } = useAppTheme();
  return (
    <ThemeContext value={{ theme, preference: 'light', resolvedScheme: 'light', setPreference }}>
      <StatusBar style="dark" />
      <Page {...props} />
    </ThemeContext>
  );
}
