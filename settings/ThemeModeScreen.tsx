import { Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { THEME_TEXTS } from './themeTexts';

export function ThemeModeScreen() {
  const t = useTexts();
  const { theme, preference, setPreference } = useAppTheme();
  return (
    <Page title={t('settings.theme.title')}>
      <ListGroup role="radiogroup">
        {(['system', 'light', 'dark'] as const).map((choice) => (
          <ListRow
            key={choice}
            title={t(THEME_TEXTS[choice])}
            isChosen={choice === preference}
            onPress={() => void setPreference(choice)}
          />
        ))}
      </ListGroup>
      <Text style={commonStylesFor(theme).cardHint}>{t('settings.theme.hint')}</Text>
    </Page>
  );
}
