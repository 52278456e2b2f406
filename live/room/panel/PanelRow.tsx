import { StyleSheet, Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import type { PanelAction, PanelRowData } from './panelRows';

interface PanelRowProps {
  row: PanelRowData;
  picture?: string;
  /** One of the row's actions is running. */
  isBusy: boolean;
  onAct(action: PanelAction): void;
}

export function PanelRow({ row, picture, isBusy, onAct }: PanelRowProps) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { userId, title, about, actions } = row;
  return (
    <View style={common.pictureRow}>
      <SystemImAvatar userId={userId} uri={picture} name={title} size={42} />
      <View style={common.pictureRowTexts}>
        <Text numberOfLines={2} style={common.rowTitleMedium}>
          {title}
        </Text>
        <Text numberOfLines={1} style={common.subText}>
          {about}
        </Text>
      </View>
      {actions.map((action) => (
        <Tappable
          key={action.label}
          aria-label={`${action.label}: ${title}`}
          disabled={isBusy}
          onPress={() => onAct(action)}
          style={[styles.action, isBusy && common.btnDisabled]}
        >
          <Text
            {...SNUG_TEXT}
            style={[common.linkText, action.isDanger && { color: theme.v9.dangerText }]}
          >
            {action.label}
          </Text>
        </Tappable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  action: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
});
