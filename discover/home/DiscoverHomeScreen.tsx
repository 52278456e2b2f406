import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { usePageTitle } from '@/foundation/navigation/usePageTitle';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';
import { Articles } from './Articles';
import { NewsFlashes } from './NewsFlashes';
import { UnderlineTabs } from './UnderlineTabs';
import { PostSquare } from './PostSquare';

type Section = 'square' | 'news' | 'articles';

/** The tab "Moments": posts, news and articles. */
export function DiscoverHomeScreen() {
  const t = useTexts();
  const { theme } = useAppTheme();
  const navigation = useNavigation();
  const { top } = useAppSafeAreaInsets();
  usePageTitle(t('tabs.discover'));
  const [section, setSection] = useState<Section>('square');
  const [isNewsNoticeShown, setNewsNoticeShown] = useState(true);
  return (
    <View style={commonStylesFor(theme).pageWhite}>
      <View style={[styles.top, { paddingTop: top, borderColor: theme.v9.divider }]}>
        <UnderlineTabs
          isMain
          active={section}
          onChange={setSection}
          tabs={[
            { key: 'square', label: t('discover.square') },
            { key: 'news', label: t('discover.news') },
            { key: 'articles', label: t('discover.articles') },
          ]}
        />
        <Tappable
          aria-label={t('discover.openSearch')}
          onPress={() => navigation.navigate('DiscoverSearch')}
          style={styles.search}
        >
          <Icon name="search-outline" color={theme.v9.textTitle} />
        </Tappable>
      </View>
      {section === 'square' && <PostSquare />}
      {section === 'news' && (
        <NewsFlashes
          isNoticeShown={isNewsNoticeShown}
          onNoticeRead={() => setNewsNoticeShown(false)}
        />
      )}
      {section === 'articles' && <Articles />}
    </View>
  );
}

const styles = StyleSheet.create({
  top: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingLeft: 16,
    paddingRight: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  search: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
