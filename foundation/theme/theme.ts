import { createContext, use } from 'react';
import {
  darkColors,
  fontSize,
  lightColors,
  radius,
  spacing,
  v9DarkColors,
  v9LightColors,
  type ThemeColors,
  type V9Colors,
} from './tokens';

export type ThemePreference = 'light' | 'dark' | 'system';
export type ColorScheme = 'light' | 'dark';

/** Colours and measures for screens. The record stays the same object until the scheme changes. */
export interface AppTheme {
  readonly colors: ThemeColors;
  readonly spacing: typeof spacing;
  readonly radius: typeof radius;
  readonly fontSize: typeof fontSize;
  /** The newer colour set, which most screens use. */
  readonly v9: V9Colors;
}

export interface ThemeState {
  readonly theme: AppTheme;
  readonly preference: ThemePreference;
  readonly resolvedScheme: ColorScheme;
  readonly setPreference: (choice: ThemePreference) => Promise<void>;
}

export function resolveTheme(scheme: string): AppTheme {
  const dark = scheme === 'dark';
  return {
    colors: dark ? darkColors : lightColors,
    spacing,
    radius,
    fontSize,
    v9: dark ? v9DarkColors : v9LightColors,
  };
}

/** The light theme, for styles that are made outside a component. */
export const theme = resolveTheme('light');

export const ThemeContext = createContext<ThemeState>({
  theme,
  preference: 'system',
  resolvedScheme: 'light',
  setPreference: async () => {},
});

export function useAppTheme(): ThemeState {
  return use(ThemeContext);
}
