import { numberField } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';

/** From 0, which is off, to 9. They belong to the phone's camera, whatever the room. */
const baseBeautyStore = createLiveStore('BaseBeautyStore', {
  smoothLevel: numberField(),
  whitenessLevel: numberField(),
  ruddyLevel: numberField(),
});

const operations = {
  setSmoothLevel: operation<{ smoothLevel: number }>('setSmoothLevel', { needs: ['smoothLevel'] }),
  setWhitenessLevel: operation<{ whitenessLevel: number }>('setWhitenessLevel', {
    needs: ['whitenessLevel'],
  }),
  setRuddyLevel: operation<{ ruddyLevel: number }>('setRuddyLevel', { needs: ['ruddyLevel'] }),
};

export const useBaseBeautyState = () => ({ ...useLiveStore(baseBeautyStore, null), ...operations });
