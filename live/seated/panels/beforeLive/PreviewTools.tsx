/*
 * Lays a few round buttons over the camera preview. The effect buttons appear just where the
 * platform offers the effect, and each opens its panel; the camera button acts at once. The panels
 * read and change shared stores, so nothing set in them has to be passed back through this
 * component.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { offeredEffects } from '@/platform/liveRooms/offeredEffects';
import { liveColors } from '@/live/liveColors';
import { useDeviceState } from '@/live/seated/stores/deviceState';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import { AudioEffectPanel } from '@/live/seated/panels/effects/AudioEffectPanel';
import { BeautyPanel } from '@/live/seated/panels/effects/BeautyPanel';

/** The beauty and sound effects, to be set before the live begins. */
export function PreviewTools() {
  const t = useTexts();
  // One value for both panels, so that they can't be open together. Null means that both are
  // closed.
  const [open, setOpen] = useState<'beauty' | 'sound' | null>(null);
  const close = () => setOpen(null);
  const { isFrontCamera, switchCamera } = useDeviceState();
  // The camera to switch to is the opposite of the current one: true gives false, and false gives
  // true. With the strict comparison, a value that isn't yet known counts as the front camera, so
  // the first flip goes to the back.
  const flip = useAction(
    () => runLiveOperation(switchCamera, { isFront: isFrontCamera === false }),
    'seated.toast.operationFailed',
  );
  // With box-none the container itself takes no touches, just its buttons do, so the gaps between
  // them don't block the preview.
  return (
    <View pointerEvents="box-none" style={styles.tools}>
      {offeredEffects.beauty && (
        <Tool
          icon="color-wand-outline"
          label={t('seated.anchor.beauty')}
          onPress={() => setOpen('beauty')}
        />
      )}
      {offeredEffects.sound && (
        <Tool
          icon="musical-notes-outline"
          label={t('seated.anchor.audioEffect')}
          onPress={() => setOpen('sound')}
        />
      )}
      <Tool
        icon="camera-reverse-outline"
        label={t('seated.anchor.flip')}
        onPress={() => void flip.run()}
      />
      <BeautyPanel visible={open === 'beauty'} onClose={close} />
      <AudioEffectPanel visible={open === 'sound'} onClose={close} />
    </View>
  );
}

/**
 * The button shows an icon without text, so the label is what a screen reader has to go by.
 */
function Tool({ icon, label, onPress }: { icon: IconName; label: string; onPress(): void }) {
  return (
    <Tappable aria-label={label} onPress={onPress} style={styles.tool}>
      <Icon name={icon} size={20} color={liveColors.text} />
    </Tappable>
  );
}

const styles = StyleSheet.create({
  tools: { position: 'absolute', right: 10, bottom: 10, flexDirection: 'row', gap: 8 },
  tool: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: liveColors.shade,
  },
});
