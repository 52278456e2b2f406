import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';

interface ToolTileProps {
  icon: IconName;
  label: string;
  destructive?: boolean;
  isDim?: boolean;
  isRunning?: boolean;
  onPress(): void;
}

/** A tool on a sheet; four stand in a row. */
export function ToolTile(props: ToolTileProps) {
  const { icon, label, destructive, isDim, isRunning, onPress } = props;
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  const color = destructive ? v9.dangerText : v9.brandDeep;
  return (
    <Tappable
      aria-busy={isRunning}
      disabled={isRunning}
      onPress={onPress}
      style={[styles.tool, isDim && styles.dim]}
    >
      <View
        style={[styles.tile, { backgroundColor: destructive ? v9.redpacketBg : v9.iconTileBg }]}
      >
        {isRunning ? (
          <ActivityIndicator size="small" color={color} />
        ) : (
          <Icon name={icon} size={22} color={color} />
        )}
      </View>
      <Text numberOfLines={2} style={[common.subText, styles.label, { color: v9.textTitle }]}>
        {label}
      </Text>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  tool: { width: '25%', alignItems: 'center', gap: 6 },
  dim: { opacity: 0.5 },
  tile: { width: 48, height: 48, borderRadius: 14, alignItems: 'center', justifyContent: 'center' },
  label: { textAlign: 'center' },
});
