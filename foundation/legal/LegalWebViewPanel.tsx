import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { safeOpenUrl } from '@/foundation/links/externalLinks';
import { useAppTheme } from '@/foundation/theme/theme';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { ScriptedWebView } from '@/platform/webview/ScriptedWebView';
import { decideLegalNavigation, translateLegalPage } from './legalPages';

interface LegalWebViewPanelProps {
  title: string;
  url: string;
  onClose: () => void;
  /** Space above the header, where the panel lies in a window of its own. */
  topInsetOverride?: number;
}

/**
 * Shows a legal page, and follows the language of the app. Links to other legal pages stay here, all others leave the
 * app.
 */
export function LegalWebViewPanel(props: LegalWebViewPanelProps) {
  const { onClose, topInsetOverride } = props;
  const { theme } = useAppTheme();
  const t = useTexts();
  const locale = useStore(language);
  const [openedIn] = useState(locale);
  const translated = locale === openedIn ? undefined : translateLegalPage(props.url, locale);
  const title = translated ? t(translated.title) : props.title;
  const url = translated?.url ?? props.url;
  return (
    <View style={[styles.fill, { backgroundColor: theme.colors.bgCanvas }]}>
      <ScreenHeader
        title={title}
        onBack={onClose}
        style={topInsetOverride !== undefined && { paddingTop: topInsetOverride }}
      />
      <LegalPage key={url} url={url} />
    </View>
  );
}

function LegalPage({ url }: { url: string }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const [address, setAddress] = useState(url);
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');
  const [attempt, setAttempt] = useState(0);

  function retry() {
    setAddress(url);
    setState('loading');
    setAttempt(attempt + 1);
  }

  function follow(target: string) {
    const decision = decideLegalNavigation(url, target);
    if (decision.kind === 'loadInstead') setAddress(decision.url);
    if (decision.kind === 'handOver') void safeOpenUrl(target);
  }

  if (state === 'failed') {
    return (
      <View style={[styles.fill, styles.centred]}>
        <EmptyState
          icon="cloud-offline-outline"
          title={t('loading.pageError')}
          action={{ label: t('loading.retry'), onPress: retry }}
        />
      </View>
    );
  }
  return (
    <View style={styles.fill}>
      <ScriptedWebView
        key={attempt}
        url={address}
        beforeContent=""
        afterLoad=""
        interceptUrl={(target) => decideLegalNavigation(url, target).kind !== 'load'}
        onIntercepted={follow}
        onLoadStart={() => setState('loading')}
        onLoadEnd={() => setState((now) => (now === 'failed' ? now : 'shown'))}
        onHttpError={(status) => status >= 400 && setState('failed')}
        onLoadError={() => setState('failed')}
        onProcessGone={() => setState('failed')}
        onMessage={() => {}}
      />
      {state === 'loading' && (
        <View pointerEvents="none" style={[StyleSheet.absoluteFill, styles.centred]}>
          <ActivityIndicator size="large" color={v9.brand} />
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  centred: { justifyContent: 'center' },
});
