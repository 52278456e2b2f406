import { useEffect, useMemo, useState, type PropsWithChildren } from 'react';
import { StyleSheet, useColorScheme, View } from 'react-native';
import { deviceRecord, textRecord } from '@/foundation/storage/storedRecord';
import { setAppearance, setGround } from '@/platform/device/appearance';
import { resolveTheme, ThemeContext, type ThemePreference } from './theme';

const PREFERENCES: readonly ThemePreference[] = ['light', 'dark', 'system'];
const storedPreference = deviceRecord(
  'vorna_theme_preference',
  textRecord((text) => PREFERENCES.find((preference) => preference === text)),
);

/** Owns the choice between light, dark and the device's own scheme. */
export function ThemeProvider({ children }: PropsWithChildren) {
  const deviceScheme = useColorScheme();
  // No choice yet counts as "system"; a choice made before the stored one arrives wins over it.
  const [chosen, setChosen] = useState<ThemePreference>();
  const preference = chosen ?? 'system';
  const resolvedScheme =
    preference === 'system' ? (deviceScheme === 'dark' ? 'dark' : 'light') : preference;

  useEffect(() => {
    let here = true;
    void storedPreference.read().then((stored) => {
      if (here && stored) setChosen((current) => current ?? stored);
    });
    return () => {
      here = false;
    };
  }, []);

  // Also at the start: the phone forgets it with the app.
  useEffect(() => setAppearance(preference), [preference]);

  // Every screen restyles when this record changes, so its identity is part of the contract.
  const state = useMemo(
    () => ({
      theme: resolveTheme(resolvedScheme),
      preference,
      resolvedScheme,
      setPreference: async (choice: ThemePreference) => {
        setChosen(choice);
        // The choice holds for this run even when it can't be kept.
        await storedPreference.write(choice).catch(() => undefined);
      },
    }),
    [preference, resolvedScheme],
  );

  const ground = state.theme.v9.bgPage;
  useEffect(() => setGround(ground), [ground]);

  return (
    <ThemeContext value={state}>
      <View style={[styles.fill, { backgroundColor: ground }]}>{children}</View>
    </ThemeContext>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
