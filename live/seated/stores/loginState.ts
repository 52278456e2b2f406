import { useStore } from '@/foundation/flow/store';
import { loginStore } from '@/platform/liveRooms/liveStates';
import { language } from '@/foundation/i18n/language';
import { createStateEvents } from './liveEvents';
import { operation } from './operation';

const operations = {
  login: operation<{ sdkAppID: number; userID: string; userSig: string }>('login', {
    needs: ['userID', 'sdkAppID', 'userSig'],
    // The language in which the rooms word their refusals.
    sends: (credentials) => ({ ...credentials, language: language.get() }),
  }),
  logout: operation('logout'),
  /** "zh-Hans" or "en": the language of the rooms' messages from then on. */
  setLanguage: operation<{ language: string }>('setLanguage', { needs: ['language'] }),
};
const addLoginListener = createStateEvents(loginStore)();

export const useLoginState = () => ({
  ...useStore(loginStore.of(null)),
  ...operations,
  addLoginListener,
});
