import { useNavigation } from '@react-navigation/native';
import { createContext, useState, type ReactNode } from 'react';
import { View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';

/** Called by the list of the page when it is scrolled away from its top, or back. */
export const TellScrolled = createContext<(isScrolled: boolean) => void>(() => undefined);

interface ListPageProps {
  title: string;
  /** At the right end of the title. */
  right?: ReactNode;
  /** Contains a list, which scrolls by itself. */
  children: ReactNode;
}

/** A page of the wallet that is one list. */
export function ListPage({ title, right, children }: ListPageProps) {
  const { theme } = useAppTheme();
  const navigation = useNavigation();
  const [isScrolled, setScrolled] = useState(false);
  return (
    <View style={commonStylesFor(theme).page}>
      <ScreenHeader
        title={title}
        onBack={() => navigation.goBack()}
        right={right}
        backgroundColor={theme.v9.bgPage}
        bordered={isScrolled}
      />
      <TellScrolled value={setScrolled}>{children}</TellScrolled>
    </View>
  );
}
