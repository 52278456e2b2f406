import type { Ref } from 'react';
import { StyleSheet, Text, TextInput, View, type TextInputProps } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';

interface FieldRowProps extends Omit<TextInputProps, 'style'> {
  label: string;
  ref?: Ref<TextInput>;
}

/** A row with a label and a text field; a tap anywhere on the row opens the keyboard. */
export function FieldRow({ label, ref, ...input }: FieldRowProps) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={[common.row, styles.row]}>
      <Text style={common.rowTitle}>{label}</Text>
      <TextInput
        ref={ref}
        aria-label={label}
        placeholderTextColor={theme.v9.textSub}
        submitBehavior="submit"
        {...input}
        style={[common.bodyText, styles.input]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { paddingVertical: 0 },
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: 48,
    padding: 0,
    textAlign: 'right',
    fontSize: typography.large.fontSize,
    outlineWidth: 0,
  },
});
