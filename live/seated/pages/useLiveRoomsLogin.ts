import { useEffect } from 'react';
import { language } from '@/foundation/i18n/language';
import { useAuth } from '@/foundation/session/AuthProvider';
import { useLoginState } from '@/live/seated/stores/loginState';

/** Signs in to the live rooms for as long as the tab is open; it closes at the sign-out. */
export function useLiveRoomsLogin(): void {
  const { login, logout, setLanguage } = useLoginState();
  const { sdkAppId, userId, userSig } = useAuth().auth?.im ?? {};
  useEffect(() => {
    if (!sdkAppId || !userId || !userSig) return undefined;
    void login({
      sdkAppID: sdkAppId,
      userID: userId,
      userSig,
      // The connection is retried by itself.
      onError: (error) => console.warn('[LivePage] sign-in', error),
    });
    return () => void logout();
  }, [login, logout, sdkAppId, userId, userSig]);
  useEffect(
    () =>
      language.subscribe(
        () => void setLanguage({ language: language.get() === 'zh' ? 'zh-Hans' : 'en' }),
      ),
    [setLanguage],
  );
}
