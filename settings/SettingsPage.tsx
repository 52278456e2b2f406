import { useNavigation } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ScreenHeader } from '@/foundation/ui/ScreenHeader';
import { useAppSafeAreaInsets } from '@/foundation/ui/safeArea';

/** A page of the settings: a title with the way back, and content that scrolls. */
export function SettingsPage({ title, children }: { title: string; children: ReactNode }) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const { bottom } = useAppSafeAreaInsets();
  return (
    <View style={common.page}>
      <ScreenHeader
        title={title}
        onBack={() => navigation.goBack()}
        backgroundColor={theme.v9.bgPage}
        bordered={false}
      />
      <ScrollView contentContainerStyle={[common.body, { paddingBottom: bottom + 24 }]}>
        {children}
      </ScrollView>
    </View>
  );
}
