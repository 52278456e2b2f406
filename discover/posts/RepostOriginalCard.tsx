import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { HighlightedBody } from './HighlightedBody';
import { PostMediaGrid } from './PostMediaGrid';
import { collapseBlankLines } from './postFormats';
import { repostRootOf } from './repostChain';

interface RepostOriginalCardProps {
  /** The reposted post; the card shows the original one. */
  post: SocialPost;
  isWhole?: boolean;
  onPress(rootId: string): void;
}

export function RepostOriginalCard({ post, isWhole = false, onPress }: RepostOriginalCardProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { width } = useWindowDimensions();
  const { id, author, body, media } = repostRootOf(post);
  const frame = [styles.card, { borderColor: theme.v9.divider }];
  if (!author.userId) {
    return (
      <View style={frame}>
        <Text style={common.subText}>{t('discover.originalGone')}</Text>
      </View>
    );
  }
  return (
    <Tappable onPress={() => onPress(id)} style={frame}>
      <View style={styles.head}>
        <SystemImAvatar uri={author.profileImage ?? undefined} name={author.name} size={20} />
        <Text numberOfLines={1} style={[common.fieldLabel, styles.name]}>
          {author.name}
        </Text>
      </View>
      {body.trim() !== '' && (
        <HighlightedBody
          text={isWhole ? collapseBlankLines(body) : body}
          numberOfLines={isWhole ? undefined : 4}
          style={common.bodyText}
        />
      )}
      {media.length > 0 && (
        <PostMediaGrid
          post={repostRootOf(post)}
          width={Math.min(400, Math.max(120, width - 108))}
        />
      )}
    </Tappable>
  );
}

const styles = StyleSheet.create({
  card: { padding: 10, gap: 6, borderWidth: 1, borderRadius: 12 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { flexShrink: 1 },
});
