import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { useModalSafeAreaTop } from '@/foundation/ui/page/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';
import { mediaColors } from './mediaColors';

interface PreviewButtonProps {
  label: string;
  icon: IconName;
  isBusy?: boolean;
  onPress(): void;
}

/** A round button over a picture or film, readable on any of them. */
function PreviewButton({ label, icon, isBusy = false, onPress }: PreviewButtonProps) {
  return (
    <Tappable
      aria-label={label}
      aria-busy={isBusy}
      disabled={isBusy}
      onPress={onPress}
      style={styles.button}
    >
      {isBusy ? (
        <ActivityIndicator size="small" color={mediaColors.text} />
      ) : (
        <Icon name={icon} color={mediaColors.text} />
      )}
    </Tappable>
  );
}

interface PreviewTopProps {
  saveLabel: string;
  isSaving: boolean;
  onSave(): void;
  onClose(): void;
}

/** Saves on the left, closes on the right. */
export function PreviewTop({ saveLabel, isSaving, onSave, onClose }: PreviewTopProps) {
  const t = useTexts();
  const top = useModalSafeAreaTop();
  return (
    <View pointerEvents="box-none" style={[styles.top, { top: top + 8 }]}>
      <PreviewButton label={saveLabel} icon="download-outline" isBusy={isSaving} onPress={onSave} />
      <PreviewButton label={t('common.close')} icon="close" onPress={onClose} />
    </View>
  );
}

const styles = StyleSheet.create({
  button: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: mediaColors.shade,
  },
  top: {
    position: 'absolute',
    left: 16,
    right: 16,
    flexDirection: 'row',
    justifyContent: 'space-between',
  },
});
