import { useNavigation } from '@react-navigation/native';
import { memo } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { FollowButton } from '@/discover/people/FollowButton';
import type { SocialAuthor, SocialPost } from '@/foundation/api/social/posts.types';
import { useTexts } from '@/foundation/i18n/texts';
import { isMe } from '@/foundation/session/perAccount';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { openPostComments, openPostOptions } from './openPostSheet';
import { PostActionRow } from './PostActionRow';
import { PostAuthor } from './PostAuthor';
import { PostMediaGrid } from './PostMediaGrid';
import { PostText } from './PostText';
import { RepostOriginalCard } from './RepostOriginalCard';

interface PostCardProps {
  post: SocialPost;
  /** Marks the posts of people whom the user doesn't follow as suggested. */
  showSuggested?: boolean;
  /** On the author's own page a tap on their name does nothing. */
  isOnAuthorPage?: boolean;
  /** The author's present name, picture and follow state, where the page knows them. */
  knownAuthor?: Partial<SocialAuthor>;
}

/** Longer posts are cut in lists, so that line breaks can't fill the feed. */
const MAX_LINES = 30;

/** A post in a list; a tap opens it with its comments. */
export const PostCard = memo(function PostCard({
  post: listed,
  showSuggested,
  isOnAuthorPage,
  knownAuthor,
}: PostCardProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const navigation = useNavigation();
  const { width } = useWindowDimensions();
  const post = knownAuthor ? { ...listed, author: { ...listed.author, ...knownAuthor } } : listed;
  const { id, author, body, media, repostOf } = post;
  const isOwn = isMe(author.userId);
  const isFollowing = author.following === true;
  const openProfile = () => {
    const { userId, name, profileImage } = author;
    navigation.navigate('DiscoverProfile', { id: userId, name, profileImage });
  };
  return (
    <Tappable
      role="article"
      feedback="highlight"
      onPress={() => navigation.navigate('PostDetail', { id })}
      style={[styles.card, { backgroundColor: theme.v9.bgCard, borderColor: theme.v9.divider }]}
    >
      <Tappable
        aria-label={author.name}
        disabled={isOnAuthorPage}
        onPress={openProfile}
        style={styles.face}
      >
        <SystemImAvatar uri={author.profileImage ?? undefined} name={author.name} size={36} />
      </Tappable>
      <View style={styles.content}>
        {showSuggested && !isOwn && !isFollowing && (
          <Text style={common.subText}>{t('discover.suggested')}</Text>
        )}
        {repostOf && body.trim() === '' && (
          <View style={styles.reposted}>
            <Icon name="repeat-outline" size={14} color={theme.v9.textSub} />
            <Text style={common.subText}>{t('discover.reposted')}</Text>
          </View>
        )}
        <View style={styles.head}>
          <PostAuthor
            author={author}
            createdAt={post.createdAt}
            onPress={isOnAuthorPage ? undefined : openProfile}
          />
          {!isOwn && (
            <FollowButton
              // Made anew for each author, as the row is reused for other posts.
              key={author.userId}
              userId={author.userId}
              isFollowing={isFollowing}
            />
          )}
          <Tappable
            aria-label={t('discover.moreActions')}
            onPress={() => openPostOptions(post)}
            style={styles.more}
          >
            <Icon name="ellipsis-horizontal" size={18} color={theme.v9.textSub} />
          </Tappable>
        </View>
        <PostText body={body} numberOfLines={MAX_LINES} />
        {media.length > 0 && (
          <PostMediaGrid post={post} width={Math.min(260, width - 88)} radius={10} />
        )}
        {repostOf && (
          <RepostOriginalCard
            post={repostOf}
            onPress={(rootId) => navigation.navigate('PostDetail', { id: rootId })}
          />
        )}
        <PostActionRow
          post={post}
          onComment={() => openPostComments(post)}
          onRepost={() => navigation.navigate('ComposePost', { repostOf: post })}
        />
      </View>
    </Tappable>
  );
});

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    gap: 10,
    paddingHorizontal: 16,
    paddingTop: 14,
    paddingBottom: 4,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  face: { alignSelf: 'flex-start' },
  content: { flex: 1, gap: 8 },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  reposted: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  more: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center', marginRight: -5 },
});
