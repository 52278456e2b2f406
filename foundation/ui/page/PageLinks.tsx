import { CommonActions, useNavigation } from '@react-navigation/native';
import { Text } from 'react-native';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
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

/** Rows that lead to other pages. */
export function PageLinks({ title, links }: PageLinksProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const navigation = useNavigation();
  return (
    <>
      {title && <Text style={common.fieldLabel}>{t(title)}</Text>}
      <ListGroup>
        {links.map(([route, icon, label]) => (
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
