import { useNavigation } from '@react-navigation/native';
import { useStore } from '@/foundation/flow/store';
import { changeLanguage, language, type AppLocale } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { OptionRow } from '@/foundation/ui/OptionRow';
import { Page } from '@/foundation/ui/page/Page';
import { THEME_TEXTS } from './themeTexts';

const LANGUAGES = { en: 'settings.langEn', zh: 'settings.langZh' } as const;

export function GeneralSettingsScreen() {
  const t = useTexts();
  const chosen = useStore(language);
  const { preference } = useAppTheme();
  const navigation = useNavigation();
  const choose = (locale: AppLocale) =>
    changeLanguage(locale).catch((error: unknown) =>
      console.warn('[settings] language not remembered', error),
    );
  return (
    <Page title={t('settings.general.title')}>
      <ListGroup>
        <OptionRow
          confirmsPresent
          title={t('settings.language')}
          options={LANGUAGES}
          value={chosen}
          onChoose={(locale) => void choose(locale)}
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
    </Page>
  );
}
