import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Tappable } from '@/foundation/ui/Tappable';

/** Vorna doesn't read messages in this chat: the banner leads questions to customer service. */
export function NoticesBanner() {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={[styles.bar, { borderColor: theme.v9.dividerSoft }]}>
      <Text style={[common.subText, styles.text]}>{t('chat.noticesOnly')}</Text>
      <Tappable onPress={() => navigationRef.navigate('CustomerService')} style={styles.action}>
        <Text style={[common.subText, { color: theme.v9.brandDeep }]}>{t('chat.getHelp')}</Text>
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  text: { flex: 1, paddingVertical: 8 },
  action: { minWidth: 44, minHeight: 44, justifyContent: 'center' },
});
