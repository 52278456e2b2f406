import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import type { PickedImage } from '@/discover/publishing/postPublishPipeline';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { pickPostImages, MAX_POST_IMAGES } from './pickPostImages';

interface ComposeToolsProps {
  alreadyChosen: readonly PickedImage[];
  onPictures(more: PickedImage[]): void;
  onTopic(): void;
}

/** Brings photos and a topic into a post. */
export function ComposeTools({ alreadyChosen, onPictures, onTopic }: ComposeToolsProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const add = useAction(
    async (from: 'album' | 'camera') => onPictures(await pickPostImages(from, alreadyChosen)),
    'discover.albumFailed',
  );
  const isFull = alreadyChosen.length >= MAX_POST_IMAGES;
  return (
    <View style={[styles.row, { borderColor: v9.dividerSoft }]}>
      <Tool
        icon="image-outline"
        label={t('discover.album')}
        disabled={isFull || add.isRunning}
        onPress={() => void add.run('album')}
      />
      <Tool
        icon="camera-outline"
        label={t('discover.camera')}
        disabled={isFull || add.isRunning}
        onPress={() => void add.run('camera')}
      />
      <Tool icon="pricetag-outline" label={t('discover.topic')} onPress={onTopic} />
      {add.isRunning && <ActivityIndicator size="small" color={v9.brandDeep} />}
    </View>
  );
}

interface ToolProps {
  icon: IconName;
  label: string;
  disabled?: boolean;
  onPress(): void;
}

function Tool({ icon, label, disabled, onPress }: ToolProps) {
  const { v9 } = useAppTheme().theme;
  return (
    <Tappable disabled={disabled} onPress={onPress} style={[styles.tool, disabled && styles.off]}>
      <Icon name={icon} size={20} color={v9.brandDeep} />
      <Text {...SNUG_TEXT} style={[styles.label, { color: v9.textTitle }]}>
        {label}
      </Text>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 20,
    paddingTop: 8,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  tool: { height: 44, flexDirection: 'row', alignItems: 'center', gap: 6 },
  off: { opacity: 0.4 },
  label: { ...typography.base },
});
