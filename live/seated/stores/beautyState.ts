import { useStore } from '@/foundation/flow/store';
import { baseBeautyStore } from '@/platform/liveRooms/liveStates';
import { operation } from './operation';

const operations = {
  setSmoothLevel: operation<{ smoothLevel: number }>('setSmoothLevel', { needs: ['smoothLevel'] }),
  setWhitenessLevel: operation<{ whitenessLevel: number }>('setWhitenessLevel', {
    needs: ['whitenessLevel'],
  }),
  setRuddyLevel: operation<{ ruddyLevel: number }>('setRuddyLevel', { needs: ['ruddyLevel'] }),
};

export const useBaseBeautyState = () => ({
  ...useStore(baseBeautyStore.of(null)),
  ...operations,
});
