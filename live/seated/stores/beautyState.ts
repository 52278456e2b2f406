import { useStore } from '@/foundation/flow/store';
import { baseBeautyStore } from '@/platform/liveRooms/liveStates';
import { createStateEvents } from './liveEvents';
import { operation } from './operation';

const operations = {
  setSmoothLevel: operation<{ smoothLevel: number }>('setSmoothLevel', { needs: ['smoothLevel'] }),
  setWhitenessLevel: operation<{ whitenessLevel: number }>('setWhitenessLevel', {
    needs: ['whitenessLevel'],
  }),
  setRuddyLevel: operation<{ ruddyLevel: number }>('setRuddyLevel', { needs: ['ruddyLevel'] }),
};

type RealUiValues = ReturnType<typeof beauty.get>['realUiValues'];
const beauty = baseBeautyStore.of(null);

/** Where a screen's sliders stand; the picture follows the levels alone. */
const sliders = {
  setRealUiValue(key: keyof RealUiValues, value: number) {
    const realUiValues = { ...beauty.get().realUiValues, [key]: value };
    baseBeautyStore.change(null, { realUiValues });
  },
  getRealUiValue: (key: keyof RealUiValues) => beauty.get().realUiValues[key],
  resetRealUiValues: () =>
    baseBeautyStore.change(null, { realUiValues: { whiteness: 0, smooth: 0, ruddy: 0 } }),
};

const addBeautyListener = createStateEvents(baseBeautyStore)();

export const useBaseBeautyState = () => ({
  ...useStore(beauty),
  ...operations,
  ...sliders,
  addBeautyListener,
});
