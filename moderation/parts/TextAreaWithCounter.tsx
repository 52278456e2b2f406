import { StyleSheet, Text, TextInput, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';

interface TextAreaWithCounterProps {
  label: string;
  isNeeded?: boolean;
  placeholder: string;
  /** Characters. */
  most: number;
  value: string;
  /** The text is being sent and can't be changed. */
  isSending?: boolean;
  onChange: (text: string) => void;
}

/** A text field with the number of characters, for reasons and descriptions. */
export function TextAreaWithCounter(props: TextAreaWithCounterProps) {
  const { label, isNeeded, placeholder, most, value, isSending, onChange } = props;
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={styles.block}>
      <View style={styles.heading}>
        <Text style={[common.fieldLabel, styles.label]}>
          {label}
          {isNeeded && <Text style={{ color: theme.v9.danger }}> *</Text>}
        </Text>
        <Text style={common.subText}>{`${value.length} / ${most}`}</Text>
      </View>
      <TextInput
        multiline
        editable={!isSending}
        aria-label={label}
        maxLength={most}
        placeholder={placeholder}
        placeholderTextColor={theme.v9.textSub}
        value={value}
        onChangeText={onChange}
        style={[common.bodyText, common.cardFlat, styles.field]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: 8 },
  heading: { flexDirection: 'row', gap: 12, paddingHorizontal: 4 },
  label: { flex: 1 },
  field: { minHeight: 120, padding: 14, textAlignVertical: 'top' },
});
