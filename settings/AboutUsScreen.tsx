import { useNavigation } from '@react-navigation/native';
import { Image } from 'expo-image';
import { ActivityIndicator, StyleSheet, Text } from 'react-native';
import logo from '@/assets/brand/vorna-mark-color.png';
import { getAppVersionMeta, getLegalPageBaseUrl } from '@/foundation/config/appConfig';
import { errorDetail } from '@/foundation/errors/errorText';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { safeOpenUrl } from '@/foundation/links/externalLinks';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { runCheckAppUpdate } from './appUpdateCheck';
import { Page } from '@/foundation/ui/page/Page';

const PLACES_LICENCE = 'https://creativecommons.org/licenses/by/4.0/';

export function AboutUsScreen() {
  const t = useTexts();
  const locale = useStore(language);
  const navigation = useNavigation();
  const common = commonStylesFor(useAppTheme().theme);
  const { displayName, versionName } = getAppVersionMeta();

  const check = useAction(
    () => runCheckAppUpdate({ manual: true }),
    (error) => {
      const text1 = t('settings.about.checkFailed');
      showToast({ type: 'error', text1, text2: errorDetail(error) });
    },
  );
  const openLegal = (title: string, page: 'terms' | 'privacy') => () => {
    const url = `${getLegalPageBaseUrl()}${locale === 'zh' ? '' : '/en'}/${page}`;
    navigation.navigate('LegalWebView', { title, url });
  };
  const terms = t('settings.about.userAgreement');
  const privacy = t('settings.about.privacyPolicy');
  return (
    <Page title={t('settings.about.title')}>
      <Tappable
        disabled={check.isRunning}
        onPress={() => void check.run()}
        style={common.emptyWrap}
      >
        <Image aria-hidden source={logo} contentFit="contain" style={styles.logo} />
        <Text style={common.titleLg}>{displayName}</Text>
        <Text style={common.subText}>{`V${versionName}`}</Text>
      </Tappable>
      <ListGroup>
        <ListRow
          title={t('settings.about.checkUpdate')}
          right={check.isRunning && <ActivityIndicator size="small" />}
          onPress={() => void check.run()}
        />
        <ListRow title={terms} chevron onPress={openLegal(terms, 'terms')} />
        <ListRow title={privacy} chevron onPress={openLegal(privacy, 'privacy')} />
      </ListGroup>
      <Text style={common.cardHint}>{t('settings.about.stickers')}</Text>
      <Text
        role="link"
        onPress={() => void safeOpenUrl(PLACES_LICENCE, { webPagesOnly: true })}
        style={common.cardHint}
      >
        {t('settings.about.places')}
      </Text>
    </Page>
  );
}

const styles = StyleSheet.create({ logo: { width: 64, height: 66, marginBottom: 8 } });
