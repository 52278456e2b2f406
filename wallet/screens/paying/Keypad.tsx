import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';

interface KeypadProps {
  disabled?: boolean;
  onKey(key: string): void;
  onDelete(): void;
}

const LOW_WINDOW = 700;
const KEYS = ['1', '2', '3', '4', '5', '6', '7', '8', '9', '.', '0'];

/** Large keys for an amount. */
export function Keypad({ disabled, onKey, onDelete }: KeypadProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const isLow = useWindowDimensions().height < LOW_WINDOW;
  const key = [styles.key, isLow && styles.low];
  return (
    <View style={[styles.keys, disabled && common.btnDisabled]}>
      {KEYS.map((digit) => (
        <Tappable
          key={digit}
          disabled={disabled}
          feedback="highlight"
          onPress={() => onKey(digit)}
          style={key}
        >
          <Text style={common.titleMd}>{digit}</Text>
        </Tappable>
      ))}
      <Tappable
        aria-label={t('common.delete')}
        disabled={disabled}
        feedback="highlight"
        onPress={onDelete}
        style={key}
      >
        <Icon name="backspace-outline" size={24} />
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  keys: { flexDirection: 'row', flexWrap: 'wrap' },
  key: {
    width: '33.33%',
    height: 50,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
  },
  low: { height: 44 },
});
