import { StyleSheet, Text, View } from 'react-native';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors, typography } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { toggleLike } from './postActions';
import { formatViewCount } from './postFormats';
import { explainFailure } from '@/foundation/ui/attempt';

interface PostActionRowProps {
  post: SocialPost;
  onComment(): void;
  onRepost(): void;
}

/** Comments, reposts, likes and views, each with its count. */
export function PostActionRow({ post, onComment, onRepost }: PostActionRowProps) {
  const t = useTexts();
  const { commentCount, repostCount, viewCount } = post;
  return (
    <View style={styles.row}>
      <PostCounter
        icon="chatbubble-outline"
        count={commentCount}
        label={t('discover.commentCount', { count: commentCount })}
        onPress={onComment}
      />
      <PostCounter
        icon="repeat-outline"
        count={repostCount}
        label={t('discover.repostCount', { count: repostCount })}
        onPress={onRepost}
      />
      <LikeButton key={post.id} post={post} />
      <PostCounter
        icon="eye-outline"
        count={formatViewCount(viewCount)}
        label={t('discover.viewCount', { count: viewCount })}
      />
    </View>
  );
}

/** Made anew for each post: otherwise a reused row would wait for the like of the post before. */
function LikeButton({ post }: { post: SocialPost }) {
  const { likeCount, likedByMe } = post;
  const t = useTexts();
  const like = useAction(toggleLike, explainFailure('discover.likeFailed', 'discover.tryAgain'));
  return (
    <PostCounter
      icon={likedByMe ? 'heart' : 'heart-outline'}
      color={likedByMe ? fixedColors.liked : undefined}
      count={likeCount}
      isOn={likedByMe}
      isBusy={like.isRunning}
      label={t('discover.likeCount', { count: likeCount })}
      onPress={() => void like.run(post)}
    />
  );
}

interface PostCounterProps {
  icon: IconName;
  count: number | string;
  label: string;
  color?: string;
  isOn?: boolean;
  isBusy?: boolean;
  onPress?: () => void;
}

function PostCounter({ icon, count, label, color, isOn, isBusy, onPress }: PostCounterProps) {
  const { textSub } = useAppTheme().theme.v9;
  const content = (
    <>
      <Icon name={icon} size={18} color={color ?? textSub} />
      <Text style={[styles.count, { color: color ?? textSub }]}>{count}</Text>
    </>
  );
  if (!onPress) {
    return (
      <View accessible aria-label={label} style={styles.action}>
        {content}
      </View>
    );
  }
  return (
    <Tappable
      aria-label={label}
      aria-pressed={isOn}
      disabled={isBusy}
      onPress={onPress}
      style={styles.action}
    >
      {content}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', justifyContent: 'space-between', maxWidth: 320 },
  action: { minWidth: 48, height: 36, flexDirection: 'row', alignItems: 'center', gap: 5 },
  count: { ...typography.small },
});
