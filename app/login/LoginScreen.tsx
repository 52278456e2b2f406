import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { asRecord, asText } from '@/foundation/api/records';
import { normalizeAuthUserFields } from '@/foundation/api/userRecord';
import { getWebLoginBaseUrl, getWebLoginFallbackUrl } from '@/foundation/config/appConfig';
import { errorText } from '@/foundation/errors/errorText';
import { useStore } from '@/foundation/flow/store';
import {
  appLocaleReady,
  changeLanguage,
  getAppLocale,
  isLanguageChosen,
  language,
  type AppLocale,
} from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { LegalWebViewPanel } from '@/foundation/legal/LegalWebViewPanel';
import {
  normalizeExternalUrl,
  safeOpenUrl,
  shouldInterceptWebViewUrl,
} from '@/foundation/links/externalLinks';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { LOGIN_METHODS } from '@/foundation/session/session.types';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { AppModal } from '@/foundation/ui/layers/AppModal';
import { Button } from '@/foundation/ui/Button';
import { useAppSafeAreaInsets, useModalSafeAreaTop } from '@/foundation/ui/page/safeArea';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';
import { ScriptedWebView } from '@/platform/webview/ScriptedWebView';
import type { ScriptedWebViewHandle } from '@/platform/webview/ScriptedWebView.types';
import { dispatchWalletDeepLink } from '@/wallet/core/handoff/walletDeepLinks';
import { WalletPickerSheet } from '@/wallet/screens/adding/WalletPickerSheet';
import { splashCover } from '@/app/startup/splashCoverState';
import { enterApp } from './enterApp';
import { buildLoginWebViewCandidates, isFromLoginHost } from './loginHosts';
import type { PageFailure } from './pageFailures';
import { legalPageUrl, readLoginWebMessage } from './pageMessages';
import { sanitizeLoginWebErrorPayload } from './pageReports';
import {
  AFTER_LOAD_SCRIPT,
  beforeContentScript,
  callHookScript,
  type PageHook,
} from './pageScripts';
import { useLoginPage } from './useLoginPage';
import { showDenied } from './presentLoginError';
import { useSignInMethods } from './useSignInMethods';

const PAGE_VERSION = 'login-v17-20261123-textzoom';
const USER_AGENT =
  'Vorna-RN Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/124.0.0.0 Safari/537.36';

const FAILURE_TEXTS = {
  network: 'loading.networkError',
  timeout: 'loading.timeoutError',
  server: 'loading.serverError',
  crash: 'loading.crashedError',
  unknown: 'loading.pageError',
} as const satisfies Record<PageFailure, string>;

/** The hosted sign-in page, and its connection to the app. */
export function LoginScreen({ route }: ScreenProps<'Login'>) {
  const fromLogout = route.params?.fromLogout === true;
  const t = useTexts();
  const { colors } = useAppTheme().theme;
  const { top } = useAppSafeAreaInsets();
  const modalTop = useModalSafeAreaTop();
  const isCovered = useStore(splashCover);
  const view = useRef<ScriptedWebViewHandle>(null);
  const [candidates] = useState(() =>
    buildLoginWebViewCandidates(getWebLoginBaseUrl(), getWebLoginFallbackUrl()),
  );
  const [pageLocale, setPageLocale] = useState<AppLocale | null>(null);
  const [legalPage, setLegalPage] = useState<string | null>(null);
  const { page, base, loadStarted, ready, report } = useLoginPage(candidates);

  const callPage = (hook: PageHook) => view.current?.run(callHookScript(hook));
  const signIn = useSignInMethods(callPage);

  useEffect(() => {
    let isHere = true;
    void appLocaleReady().then((locale) => isHere && setPageLocale(locale));
    // The page has a language switch of its own, and needs no reload after that.
    const unsubscribe = language.subscribe(() => {
      if (!isLanguageChosen()) setPageLocale(language.get());
    });
    return () => {
      isHere = false;
      unsubscribe();
    };
  }, []);

  function retry() {
    // The user may have chosen another language on the page that failed.
    setPageLocale(getAppLocale());
    report({ type: 'retry' });
  }

  function fail(error: unknown) {
    console.error('Login failed:', String(error));
    if (showDenied(error)) return;
    const message = errorText(error, 'loginAlert.defaultMessage');
    showThemedAlert({ title: t('loginAlert.title'), message });
  }

  async function enterFromPage(payload: unknown) {
    const sent = asRecord(payload);
    const im = asRecord(sent.im);
    const method = LOGIN_METHODS.find((known) => known === sent.loginMethod) ?? 'email';
    const session = {
      user: normalizeAuthUserFields(asRecord(sent.user)),
      im: {
        sdkAppId: Number(im.sdkAppId),
        userId: asText(im.userId) ?? '',
        userSig: asText(im.userSig) ?? '',
      },
      accessToken: asText(sent.access_token) ?? '',
      loginMethod: method,
      isNewUser: sent.isNewUser === true,
    };
    signIn.setBusy(true);
    await enterApp(session).catch((error: unknown) => {
      callPage('__vornaOnLoginEnd');
      fail(error);
    });
    signIn.setBusy(false);
  }

  async function handleMessage(text: string) {
    const message = readLoginWebMessage(text);
    switch (message.type) {
      case 'ready':
        return ready();
      case 'report':
        return console.warn(
          '[Login WebView] H5 error:',
          sanitizeLoginWebErrorPayload(message.payload),
        );
      case 'language':
        // It counts also where it can't be stored.
        return changeLanguage(message.language).catch((error: unknown) =>
          console.warn('[Login] language not kept:', String(error)),
        );
      case 'legal':
        return setLegalPage(legalPageUrl(base, message.path, getAppLocale()));
      case 'signedIn':
        return enterFromPage(message.payload);
      case 'denied':
        return showDenied(message.payload);
      case 'signIn':
        if (message.method === 'picker') return signIn.showBrowserWalletPicker();
        if (message.method === 'google') return signIn.handleNativeGoogleLogin();
        if (message.method === 'okx') return signIn.handleNativeOkxLogin();
        return signIn.handleNativeWalletConnectLogin();
      case 'nothing':
    }
  }

  async function handleIntercepted(target: string) {
    const url = normalizeExternalUrl(target);
    if (!/^vorna:\/\//i.test(url)) return void (await safeOpenUrl(url));
    await dispatchWalletDeepLink(url);
  }

  const isWaiting = page.phase === 'loading' || signIn.isBusy;
  return (
    <View style={[styles.fill, { paddingTop: top, backgroundColor: colors.bgCanvas }]}>
      <KeyboardAvoider>
        {pageLocale && (
          <ScriptedWebView
            key={`${fromLogout ? 'logout-' : ''}${page.attempt}`}
            ref={view}
            url={`${base}/?_vornaLogin=${PAGE_VERSION}&_vornaLang=${pageLocale}`}
            userAgent={USER_AGENT}
            beforeContent={beforeContentScript({
              pageLocale: pageLocale === 'zh' ? 'zh-CN' : 'en-US',
              fromLogout,
              loginOrigins: candidates.map((host) => new URL(host).origin.toLowerCase()),
            })}
            afterLoad={AFTER_LOAD_SCRIPT}
            interceptUrl={(target) => shouldInterceptWebViewUrl(target) || /^mailto:/i.test(target)}
            onIntercepted={(url) => void handleIntercepted(url).catch(fail)}
            onLoadStart={loadStarted}
            onMessage={(text, pageUrl) => {
              if (isFromLoginHost(pageUrl, candidates)) handleMessage(text).catch(fail);
            }}
            onHttpError={(status) => report({ type: 'httpError', status })}
            onLoadError={(code, description) => report({ type: 'loadError', code, description })}
            onProcessGone={() => report({ type: 'processGone' })}
          />
        )}
      </KeyboardAvoider>
      {isWaiting && page.phase !== 'failed' && !isCovered && (
        <View role="progressbar" style={[styles.over, { backgroundColor: colors.bgCanvas }]}>
          <ActivityIndicator size="large" color={colors.bgActionPrimary} />
          <Text style={{ color: colors.textSecondary }}>{t('loading.text')}</Text>
        </View>
      )}
      {page.phase === 'failed' && (
        <View role="alert" style={[styles.over, { backgroundColor: colors.bgCanvas }]}>
          <Text style={[styles.failure, { color: colors.textPrimary }]}>
            {t(FAILURE_TEXTS[page.failure])}
          </Text>
          <Button label={t('loading.retry')} onPress={retry} />
        </View>
      )}
      <WalletPickerSheet {...signIn.picker} />
      <AppModal visible={legalPage !== null} onRequestClose={() => setLegalPage(null)}>
        {legalPage && (
          <LegalWebViewPanel
            title={t(
              /\/privacy\b/.test(legalPage)
                ? 'settings.about.privacyPolicy'
                : 'settings.about.userAgreement',
            )}
            url={legalPage}
            topInsetOverride={modalTop}
            onClose={() => setLegalPage(null)}
          />
        )}
      </AppModal>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  over: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 16,
    padding: 32,
  },
  failure: { ...typography.large, lineHeight: 23, textAlign: 'center' },
});
