import type { ThemePreference } from '@/foundation/theme/theme';

export const THEME_TEXTS = {
  system: 'settings.theme.system',
  light: 'settings.theme.light',
  dark: 'settings.theme.dark',
} as const satisfies Record<ThemePreference, string>;
