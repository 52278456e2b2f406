import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import logo from '@/assets/brand/vorna-mark-color.png';
import { isConversationCreateShow } from './isConversationCreateShow';
import { useTexts } from '@/foundation/i18n/texts';
import { usePageTitle } from '@/foundation/navigation/usePageTitle';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { SearchField } from '@/foundation/ui/SearchField';
import { Tappable } from '@/foundation/ui/Tappable';
import { dismissConversationSwipeActions } from './swipeRows';

interface ConversationListHeaderProps {
  title: string;
  keyword: string;
  onSearch(keyword: string): void;
}

export function ConversationListHeader({ title, keyword, onSearch }: ConversationListHeaderProps) {
  const t = useTexts();
  const { v9, colors } = useAppTheme().theme;
  const { top } = useAppSafeAreaInsets();
  usePageTitle(title);
  return (
    <View
      onTouchStart={dismissConversationSwipeActions}
      style={[styles.header, { paddingTop: top + 2, backgroundColor: v9.bgPage }]}
    >
      <View style={styles.row}>
        <Image aria-hidden source={logo} contentFit="contain" style={styles.mark} />
        <Text role="heading" numberOfLines={1} style={[styles.title, { color: v9.textTitle }]}>
          {title}
        </Text>
        <Tappable
          aria-label={t('chatList.newChat')}
          onPressIn={() => isConversationCreateShow.set(true)}
          // Keyboards and screen readers press without a touch event.
          onPress={() => isConversationCreateShow.set(true)}
          style={[styles.add, { backgroundColor: v9.brand }]}
        >
          <Icon name="add" size={22} color={colors.textOnSolidPrimary} />
        </Tappable>
      </View>
      <SearchField value={keyword} onChangeText={onSearch} placeholder={t('conversation.search')} />
    </View>
  );
}

const styles = StyleSheet.create({
  header: { paddingHorizontal: 16, paddingBottom: 12, gap: 3 },
  row: { height: 44, flexDirection: 'row', alignItems: 'center' },
  mark: { width: 34, height: 34 },
  title: { flex: 1, textAlign: 'center', ...typography.subheading, fontWeight: '600' },
  add: { width: 34, height: 34, borderRadius: 17, alignItems: 'center', justifyContent: 'center' },
});
