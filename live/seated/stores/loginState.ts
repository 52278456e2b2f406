import { language } from '@/foundation/i18n/language';
import { readAs } from '@/foundation/schemas/schemas';
import { parseIfJson, textField, type Field } from './fields';
import { createLiveStore, useLiveStore } from './liveStore';
import { operation } from './operation';
import { liveUser, type LiveUser } from './records';

/** Whoever is signed in stays so until somebody else is. */
const ownUser: Field<LiveUser | null> = {
  initial: null,
  read: (value) => readAs(liveUser, parseIfJson(value)),
};

const loginStore = createLiveStore('LoginStore', {
  loginUserInfo: ownUser,
  /** "UNLOGIN" or "LOGINED". */
  loginStatus: textField('UNLOGIN'),
});

const operations = {
  login: operation<{ sdkAppID: number; userID: string; userSig: string }>('login', {
    needs: ['userID', 'sdkAppID', 'userSig'],
    // Refusals come in the reader's words.
    sends: (credentials) => ({ ...credentials, language: language.get() }),
  }),
  logout: operation('logout'),
  /** "zh-Hans" or "en": what the rooms say from then on. */
  setLanguage: operation<{ language: string }>('setLanguage', { needs: ['language'] }),
};
export const useLoginState = () => ({
  ...useLiveStore(loginStore, null),
  ...operations,
});
