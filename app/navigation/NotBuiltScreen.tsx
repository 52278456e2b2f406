import { useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';

/** Stands where a room has not handed over its screen yet. */
export function NotBuiltScreen() {
  const t = useTexts();
  const { colors } = useAppTheme().theme;
  const navigation = useNavigation();
  const back = () => navigation.goBack();
  const canGoBack = navigation.canGoBack();
  return (
    <View style={[styles.fill, { backgroundColor: colors.bgCanvas }]}>
      <ScreenHeader title="" bordered={false} onBack={canGoBack ? back : undefined} />
      <View style={styles.centre}>
        <EmptyState
          icon="construct-outline"
          title={t('shell.notBuiltTitle')}
          subtitle={t('shell.notBuiltText')}
          action={canGoBack ? { label: t('common.back'), onPress: back } : undefined}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  centre: { flex: 1, justifyContent: 'center' },
});
