import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { useStore } from '@/foundation/flow/store';
import { chooseLanguage, language, type AppLocale } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { PostActionSheet } from '@/foundation/ui/layers/ActionSheet';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { THEME_TEXTS } from './themeTexts';

const LANGUAGES = { en: 'settings.langEn', zh: 'settings.langZh' } as const;

export function GeneralSettingsScreen() {
  const t = useTexts();
  const chosen = useStore(language);
  const { preference } = useAppTheme();
  const navigation = useNavigation();
  const [isChoosing, setChoosing] = useState(false);
  const choose = (locale: AppLocale) =>
    chooseLanguage(locale).catch((error: unknown) =>
      console.warn('[settings] language not remembered', error),
    );
  return (
    <Page title={t('settings.general.title')}>
      <ListGroup>
        <ListRow
          title={t('settings.language')}
          value={t(LANGUAGES[chosen])}
          chevron
          onPress={() => setChoosing(true)}
        />
        <ListRow
          title={t('settings.theme.title')}
          value={t(THEME_TEXTS[preference])}
          chevron
          onPress={() => navigation.navigate('ThemeMode')}
        />
        <ListRow
          title={t('settings.about.title')}
          chevron
          onPress={() => navigation.navigate('AboutUs')}
        />
      </ListGroup>
      <PostActionSheet
        visible={isChoosing}
        title={t('settings.language')}
        cancelLabel={t('common.cancel')}
        onClose={() => setChoosing(false)}
        actions={(['en', 'zh'] as const).map((locale) => ({
          key: locale,
          label: t(LANGUAGES[locale]),
          isChosen: locale === chosen,
          onPress: () => void choose(locale),
        }))}
      />
    </Page>
  );
}
