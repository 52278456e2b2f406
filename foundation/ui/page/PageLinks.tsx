import { CommonActions, useNavigation } from '@react-navigation/native';
import { Text } from 'react-native';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { isPageBuilt } from '@/foundation/navigation/builtPages';
import type { PlainRouteName } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import type { IconName } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';

export type PageLink = readonly [route: PlainRouteName, icon: IconName, label: PlainTextKey];

interface PageLinksProps {
  /** Above the card. */
  title?: PlainTextKey;
  links: readonly PageLink[];
}

/** Rows that lead to other pages, as far as those exist; nothing where none does. */
export function PageLinks({ title, links }: PageLinksProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const navigation = useNavigation();
  const built = links.filter(([route]) => isPageBuilt(route));
  if (built.length === 0) return null;
  return (
    <>
      {title && <Text style={common.fieldLabel}>{t(title)}</Text>}
      <ListGroup>
        {built.map(([route, icon, label]) => (
          <ListRow
            key={route}
            icon={icon}
            title={t(label)}
            chevron
            onPress={() => navigation.dispatch(CommonActions.navigate(route))}
          />
        ))}
      </ListGroup>
    </>
  );
}
