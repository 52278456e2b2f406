/*
 * Shows a plain error page in place of its children once `Boundary` reports an error. The page
 * offers a retry button, which runs the callback that `Boundary` hands over, and below it the
 * error's message and stack as selectable text, so a user can copy them. The styles are fixed when
 * the module loads and depend on no provider.
 */
import type { PropsWithChildren } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { t } from '@/foundation/i18n/texts';
import { Boundary } from '@/foundation/ui/Boundary';
import { fixedColors, v9LightColors } from '@/foundation/theme/tokens';

/** Takes the place of the app when a screen breaks. Uses nothing that may have broken with it. */
export function ErrorBoundary({ children }: PropsWithChildren) {
  return (
    <Boundary
      instead={(error, again) => (
        <View style={styles.page}>
          <Text role="heading" style={styles.title}>
            {t('shell.errorTitle')}
          </Text>
          <Text style={styles.text}>{t('shell.errorText')}</Text>
          <Pressable role="button" style={styles.button} onPress={again}>
            <Text style={styles.buttonText}>{t('shell.errorRetry')}</Text>
          </Pressable>
          <ScrollView style={styles.details}>
            <Text selectable style={styles.message}>
              {error.message}
            </Text>
            <Text selectable style={styles.stack}>
              {error.stack}
            </Text>
          </ScrollView>
        </View>
      )}
    >
      {children}
    </Boundary>
  );
}

/**
 * These are the light colours even on a phone in dark mode: `Root` mounts `ThemeProvider` inside
 * this boundary, so the error page stands outside the theme and can't ask for the current one.
 */
const styles = StyleSheet.create({
  page: { flex: 1, padding: 28, paddingTop: 96, gap: 12, backgroundColor: fixedColors.white },
  title: { fontSize: 24, fontWeight: '700', color: v9LightColors.textTitle },
  text: { fontSize: 16, lineHeight: 23, color: v9LightColors.textSub },
  button: {
    height: 50,
    marginTop: 8,
    borderRadius: 25,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: v9LightColors.brand,
  },
  buttonText: { color: fixedColors.white, fontSize: 16, fontWeight: '600' },
  details: { marginTop: 16 },
  message: { color: v9LightColors.danger, fontSize: 13, marginBottom: 8 },
  stack: { color: v9LightColors.textSub, fontSize: 11 },
});
