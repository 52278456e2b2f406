import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { formatViewCount } from '@/discover/posts/postFormats';
import { shortId } from '@/foundation/people/shortId';
import type { SocialProfile } from '@/foundation/api/social/people';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { localizeRegionTriple } from '@/social/regions/regionTriple';
import { FollowButton } from './FollowButton';
import { fixedColors } from '@/foundation/theme/tokens';

interface SocialProfileHeaderProps {
  userId: string;
  name: string;
  isOwn: boolean;
  isOfficial?: boolean;
  profileImage?: string | null;
  region?: string | null;
  /** Undefined until it is known whether the person has one. */
  vornaId?: string | null;
  about?: string | null;
  /** The number of loaded posts, shown where the service doesn't count them. */
  shownPosts: number;
  /** Undefined until it has come. */
  profile: SocialProfile | undefined;
}

/** A person's name and description, their number of followers, and the button to follow them. */
export function SocialProfileHeader(props: SocialProfileHeaderProps) {
  const { userId, name, isOwn, isOfficial, profileImage, about, profile } = props;
  const region = localizeRegionTriple(props.region, useStore(language));
  const handle = props.vornaId !== undefined && `@${props.vornaId ?? shortId(userId)}`;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={styles.head}>
      <View style={styles.who}>
        <SystemImAvatar uri={profileImage ?? undefined} name={name} size={64} radius={20} />
        <View style={styles.texts}>
          <View style={styles.line}>
            <Text numberOfLines={2} style={[common.titleMd, styles.name]}>
              {name}
            </Text>
            {isOfficial && (
              <View accessible role="img" aria-label={t('discover.verified')}>
                <Icon name="checkmark-circle" size={18} color={fixedColors.verified} />
              </View>
            )}
          </View>
          <Text numberOfLines={1} style={common.subText}>
            {[handle, region].filter(Boolean).join(' · ') || '\u200b'}
          </Text>
        </View>
        {!isOwn && (
          // Keeps its place until it is known whether the person is followed.
          <View
            aria-hidden={!profile}
            pointerEvents={profile ? 'auto' : 'none'}
            style={!profile && styles.awaited}
          >
            <FollowButton userId={userId} isFollowing={profile?.following ?? false} />
          </View>
        )}
      </View>
      {about?.trim() ? <Text style={common.bodyText}>{about.trim()}</Text> : null}
      <View style={styles.counts}>
        <FollowCounter userId={userId} list="following" profile={profile} />
        <FollowCounter userId={userId} list="followers" profile={profile} />
        <ProfileCounter
          count={profile && (profile.postCount ?? props.shownPosts)}
          label={t('discover.posts')}
        />
      </View>
    </View>
  );
}

interface FollowCounterProps {
  userId: string;
  list: 'following' | 'followers';
  profile: SocialProfile | undefined;
}

/** Opens the list, unless its owner hides it. */
function FollowCounter({ userId, list, profile }: FollowCounterProps) {
  const t = useTexts();
  const navigation = useNavigation();
  const isFollowing = list === 'following';
  const count = isFollowing ? profile?.followingCount : profile?.followerCount;
  const isKnown = typeof count === 'number';
  if (!isKnown && profile?.listCountHiddenMode === 'hide') return null;
  const hidden = isFollowing ? 'discover.hiddenFollowing' : 'discover.hiddenFollowers';
  const openFollowList = () =>
    isKnown
      ? navigation.navigate('DiscoverFollowList', { id: userId, tab: list })
      : showToast({ type: 'info', text1: t(hidden) });
  return (
    <Tappable disabled={!profile} onPress={openFollowList} style={styles.count}>
      <ProfileCounter
        count={count}
        label={t(isFollowing ? 'discover.following' : 'discover.followers')}
      />
    </Tappable>
  );
}

function ProfileCounter({ count, label }: { count: number | null | undefined; label: string }) {
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <View style={styles.pair}>
      <Text style={common.headerTitle}>
        {typeof count === 'number' ? formatViewCount(count) : '--'}
      </Text>
      <Text style={common.subText}>{label}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { gap: 12, paddingHorizontal: 16, paddingTop: 12, paddingBottom: 4 },
  who: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 0, gap: 2 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  name: { flexShrink: 1 },
  awaited: { opacity: 0 },
  counts: { flexDirection: 'row', gap: 28 },
  count: { minHeight: 44, justifyContent: 'center' },
  pair: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 5 },
});
