/*
 * Lets the host change how their voice sounds and whether they hear themselves. The panel keeps no
 * values of its own: it shows what the audio effect store holds and sends each change to that
 * store through runLiveOperation. Changes apply at once, so the done button merely closes the
 * sheet.
 */
import { useTexts } from '@/foundation/i18n/texts';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { SheetAction } from '@/foundation/ui/layers/SheetAction';
import { ListGroup } from '@/foundation/ui/ListRow';
import { SwitchRow } from '@/foundation/ui/SwitchRow';
import { useAction } from '@/foundation/ui/useAction';
import type { AudioChangerType, AudioReverbType } from '@/platform/liveRooms/codes';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import { useAudioEffectState } from '@/live/seated/stores/audioEffectState';
import type { EffectPanelProps } from './BeautyPanel';
import { EffectChoice, type Effect } from './EffectChoice';
import { LevelRow } from './LevelRow';

/**
 * The names are the codes that the store takes and gives back, so they have to match
 * audioChangerType for a tile to show as chosen. The tiles stand in this order. NONE is the entry
 * that takes an effect off again, as pressing a chosen tile doesn't clear it.
 */
const VOICES: readonly Effect<AudioChangerType>[] = [
  { name: 'NONE', label: 'seated.audioEffect.voiceOriginal', icon: 'ban-outline' },
  { name: 'CHILD', label: 'seated.audioEffect.voiceChild', icon: 'happy-outline' },
  { name: 'LITTLE_GIRL', label: 'seated.audioEffect.voiceLoli', icon: 'flower-outline' },
  { name: 'MAN', label: 'seated.audioEffect.voiceUncle', icon: 'man-outline' },
  { name: 'ETHEREAL', label: 'seated.audioEffect.voiceEthereal', icon: 'cloud-outline' },
];

/**
 * Built like the voices, but with a type of its own, so a reverb can't be passed as a voice by
 * mistake. One voice and one reverb can be chosen side by side.
 */
const REVERBS: readonly Effect<AudioReverbType>[] = [
  { name: 'NONE', label: 'seated.audioEffect.reverbNone', icon: 'ban-outline' },
  { name: 'KTV', label: 'seated.audioEffect.reverbKTV', icon: 'mic-outline' },
  { name: 'METALLIC', label: 'seated.audioEffect.reverbMetal', icon: 'cog-outline' },
  { name: 'DEEP', label: 'seated.audioEffect.reverbLowDeep', icon: 'pulse-outline' },
  { name: 'LOUD', label: 'seated.audioEffect.reverbLoud', icon: 'megaphone-outline' },
];

/**
 * The top of the volume slider, which starts at 0.
 */
const LOUDEST = 100;
/**
 * From 0 to 100 in steps of 10 the slider has 11 positions, which keeps down the number of calls
 * while the finger moves.
 */
const STEP = 10;

/** The host's voice effects, and the volume at which they hear themselves in their headset. */
export function AudioEffectPanel({ visible, onClose }: EffectPanelProps) {
  const t = useTexts();
  const sound = useAudioEffectState();
  // Takes the change as a function, so that one action serves the switch and both choices. The
  // volume doesn't go through it: LevelRow starts those changes itself, since they can overlap.
  const { run } = useAction(
    (change: () => Promise<void>) => change(),
    'seated.toast.operationFailed',
  );
  return (
    <Sheet
      visible={visible}
      onClose={onClose}
      title={t('seated.audioEffect.title')}
      right={<SheetAction isMain label={t('seated.common.done')} onPress={onClose} />}
    >
      <ListGroup>
        <SwitchRow
          title={t('seated.audioEffect.earReturn')}
          value={sound.isEarMonitorOpened}
          onChange={(enable) =>
            void run(() => runLiveOperation(sound.setVoiceEarMonitorEnable, { enable }))
          }
        />
        {sound.isEarMonitorOpened && (
          <LevelRow
            title={t('seated.audioEffect.earReturnVolume')}
            level={sound.earMonitorVolume}
            highest={LOUDEST}
            step={STEP}
            onChange={(volume) => runLiveOperation(sound.setVoiceEarMonitorVolume, { volume })}
          />
        )}
      </ListGroup>
      <EffectChoice
        title={t('seated.audioEffect.voiceChange')}
        effects={VOICES}
        chosen={sound.audioChangerType}
        onChoose={(changerType) =>
          void run(() => runLiveOperation(sound.setAudioChangerType, { changerType }))
        }
      />
      <EffectChoice
        title={t('seated.audioEffect.reverb')}
        effects={REVERBS}
        chosen={sound.audioReverbType}
        onChoose={(reverbType) =>
          void run(() => runLiveOperation(sound.setAudioReverbType, { reverbType }))
        }
      />
    </Sheet>
  );
}
