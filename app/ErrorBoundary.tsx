import type { PropsWithChildren } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { t } from '@/foundation/i18n/texts';
import { Boundary } from '@/foundation/ui/Boundary';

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

const styles = StyleSheet.create({
  page: { flex: 1, padding: 28, paddingTop: 96, gap: 12, backgroundColor: '#FFFFFF' },
  title: { fontSize: 24, fontWeight: '700', color: '#14181F' },
  text: { fontSize: 16, lineHeight: 23, color: '#667085' },
  button: {
    height: 50,
    marginTop: 8,
    borderRadius: 25,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#0067FE',
  },
  buttonText: { color: '#FFFFFF', fontSize: 16, fontWeight: '600' },
  details: { marginTop: 16 },
  message: { color: '#D9482F', fontSize: 13, marginBottom: 8 },
  stack: { color: '#98A2B3', fontSize: 11 },
});
