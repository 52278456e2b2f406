/*
 * Offers a slider for each beauty level and a button that sets them all back to 0. The levels
 * shown come from the beauty store, and a moved slider writes straight to it, so the effect is set
 * while the panel is still open and closing it has nothing to save.
 */
import { useTexts } from '@/foundation/i18n/texts';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { SheetAction } from '@/foundation/ui/layers/SheetAction';
import { ListGroup } from '@/foundation/ui/ListRow';
import { useAction } from '@/foundation/ui/useAction';
import { useBaseBeautyState } from '@/live/seated/stores/beautyState';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import { LevelRow } from './LevelRow';

/**
 * Shared with AudioEffectPanel, so that PreviewTools can open and close both in the same way.
 */
export interface EffectPanelProps {
  visible: boolean;
  onClose(): void;
}

/**
 * With LevelRow's default step of 1, each slider has ten positions, 0 to 9.
 */
const HIGHEST = 9;

/** The beauty effects of the camera, which the host and all viewers see. */
export function BeautyPanel({ visible, onClose }: EffectPanelProps) {
  const t = useTexts();
  const { smoothLevel, whitenessLevel, ruddyLevel, ...beauty } = useBaseBeautyState();
  // The result is unknown rather than void because the reset passes a Promise.all, which resolves
  // to an array.
  const { run } = useAction(
    (change: () => Promise<unknown>) => change(),
    'seated.toast.operationFailed',
  );
  const smooth = (level: number) => runLiveOperation(beauty.setSmoothLevel, { smoothLevel: level });
  const whiten = (level: number) =>
    runLiveOperation(beauty.setWhitenessLevel, { whitenessLevel: level });
  const redden = (level: number) => runLiveOperation(beauty.setRuddyLevel, { ruddyLevel: level });
  // The sliders and the reset both work from this list, so a level added here gets both. The reset
  // starts all the setters together; if one fails, the others still run on. It is disabled once
  // each level is 0.
  const rows = [
    { title: t('seated.beauty.whitening'), level: whitenessLevel, set: whiten },
    { title: t('seated.beauty.smooth'), level: smoothLevel, set: smooth },
    { title: t('seated.beauty.ruddy'), level: ruddyLevel, set: redden },
  ];
  return (
    <Sheet
      visible={visible}
      onClose={onClose}
      title={t('seated.beauty.title')}
      left={
        <SheetAction
          label={t('seated.beauty.reset')}
          disabled={rows.every(({ level }) => level === 0)}
          onPress={() => void run(() => Promise.all(rows.map(({ set }) => set(0))))}
        />
      }
      right={<SheetAction isMain label={t('seated.common.done')} onPress={onClose} />}
    >
      <ListGroup>
        {rows.map(({ title, level, set }) => (
          <LevelRow key={title} title={title} level={level} highest={HIGHEST} onChange={set} />
        ))}
      </ListGroup>
    </Sheet>
  );
}
