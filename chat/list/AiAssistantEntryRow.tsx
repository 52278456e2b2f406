import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Tappable } from '@/foundation/ui/Tappable';
import { navigateToAiAssistant } from './aiAssistant';

export function AiAssistantEntryRow() {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  return (
    <Tappable
      aria-label={t('aiAssistant.title')}
      feedback="highlight"
      onPress={() => navigateToAiAssistant()}
      style={[styles.row, { backgroundColor: v9.bgCard }]}
    >
      <LinearGradient
        colors={['#0067FE', '#7A5CFF']}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={styles.tile}
      >
        <Text allowFontScaling={false} style={styles.mark}>
          AI
        </Text>
      </LinearGradient>
      <View style={[styles.texts, { borderBottomColor: v9.dividerSoft }]}>
        <View style={styles.line}>
          <Text style={[styles.title, { color: v9.textTitle }]}>{t('aiAssistant.title')}</Text>
          <Text style={[styles.tag, { color: v9.brandDeep, backgroundColor: v9.brandSoft }]}>
            AI
          </Text>
        </View>
        <Text numberOfLines={1} style={[styles.subtitle, { color: v9.textSub }]}>
          {t('aiAssistant.entrySubtitle')}
        </Text>
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  row: { height: 74, flexDirection: 'row', alignItems: 'center', gap: 12, paddingLeft: 14 },
  tile: { width: 50, height: 50, borderRadius: 25, alignItems: 'center', justifyContent: 'center' },
  mark: { color: '#FFFFFF', fontSize: 18, fontWeight: '700' },
  texts: {
    flex: 1,
    height: '100%',
    justifyContent: 'center',
    gap: 4,
    paddingRight: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { fontSize: 16, lineHeight: 21, fontWeight: '600' },
  tag: {
    fontSize: 11,
    lineHeight: 16,
    fontWeight: '600',
    paddingHorizontal: 5,
    borderRadius: 4,
    overflow: 'hidden',
  },
  subtitle: { fontSize: 14, lineHeight: 19 },
});
