import { Keyboard, StyleSheet, TextInput, View, type TextInputProps } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from './Icon';
import { Tappable } from './Tappable';

interface SearchFieldProps extends Omit<
  TextInputProps,
  'style' | 'value' | 'onChangeText' | 'onSubmitEditing'
> {
  value: string;
  onChangeText: (text: string) => void;
  /** Searches when the user says so, by the keyboard or by the glass; without it, while they type. */
  onSearch?: () => void;
}

export function SearchField({ value, onChangeText, onSearch, ...input }: SearchFieldProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  return (
    <View style={common.searchWrap}>
      {onSearch ? (
        <Tappable
          aria-label={t('conversation.search')}
          onPress={() => {
            Keyboard.dismiss();
            onSearch();
          }}
          style={styles.tool}
        >
          <Icon name="search" size={18} color={v9.brandDeep} />
        </Tappable>
      ) : (
        <Icon name="search" size={18} color={v9.textSub} />
      )}
      <TextInput
        aria-label={input.placeholder}
        autoCapitalize="none"
        autoCorrect={false}
        inputMode="search"
        placeholderTextColor={v9.textSub}
        returnKeyType="search"
        {...input}
        onChangeText={onChangeText}
        onSubmitEditing={onSearch}
        style={[styles.input, { color: v9.textTitle }]}
        value={value}
      />
      {value ? (
        <Tappable
          aria-label={t('common.clear')}
          onPress={() => onChangeText('')}
          style={styles.tool}
        >
          <Icon name="close-circle" size={18} color={v9.textSub} />
        </Tappable>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  // Larger than it looks, over the field's own margins.
  tool: { width: 44, height: 44, margin: -13, alignItems: 'center', justifyContent: 'center' },
  input: {
    flex: 1,
    minWidth: 0,
    paddingHorizontal: 0,
    paddingVertical: 8,
    fontSize: typography.body.fontSize,
    outlineWidth: 0,
  },
});
