import { StyleSheet, Text, TextInput, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';

interface TitleRowProps {
  title: string;
  /** In characters as a phone counts them. */
  longest: number;
  placeholder: string;
  onChange(title: string): void;
}

/** The field for the title of a live. */
export function TitleRow({ title, longest, placeholder, onChange }: TitleRowProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  return (
    <View style={[common.row, styles.row]}>
      <Text style={common.rowTitle}>{t('live.anchor.titleLabel')}</Text>
      <TextInput
        aria-label={t('live.anchor.titleLabel')}
        enterKeyHint="done"
        maxLength={longest}
        placeholder={placeholder}
        placeholderTextColor={v9.textSub}
        value={title}
        onChangeText={onChange}
        style={[styles.input, { color: v9.textTitle }]}
      />
      {title !== '' && (
        <Tappable aria-label={t('live.anchor.clearTitle')} onPress={() => onChange('')}>
          <Icon name="close-circle" size={18} color={v9.textSub} />
        </Tappable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { minHeight: 56, paddingVertical: 6 },
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    paddingVertical: 0,
    fontSize: typography.body.fontSize,
    textAlign: 'right',
    outlineWidth: 0,
  },
});
