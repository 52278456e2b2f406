import { ActivityIndicator, StyleSheet, Text } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';

interface SheetActionProps {
  label: string;
  /** The one that goes on, such as "Next" or "Save". */
  isMain?: boolean;
  /** Greyed while something is missing; a tap says what. */
  isReady?: boolean;
  disabled?: boolean;
  /** The action runs: a spinner takes the label's place and taps do nothing. */
  loading?: boolean;
  onPress: () => void;
}

/** A word beside a sheet's title. */
export function SheetAction(props: SheetActionProps) {
  const { label, isMain, isReady = true, disabled, loading, onPress } = props;
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  const color = isMain && isReady ? v9.brandDeep : v9.textSub;
  return (
    <Tappable
      aria-label={label}
      aria-busy={loading}
      disabled={disabled || loading}
      onPress={onPress}
      style={[styles.box, isMain && styles.main]}
    >
      <Text
        {...SNUG_TEXT}
        style={[common.headerAction, { color }, !isMain && styles.light, loading && styles.unseen]}
      >
        {label}
      </Text>
      {loading && <ActivityIndicator size="small" color={color} style={StyleSheet.absoluteFill} />}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  box: { minWidth: 44, minHeight: 44, justifyContent: 'center' },
  main: { alignItems: 'flex-end' },
  light: { fontWeight: '400' },
  unseen: { opacity: 0 },
});
