import { StyleSheet, Text, View } from 'react-native';
import { repostRootOf } from '@/discover/posts/repostChain';
import type { SocialAuthor, SocialPost } from '@/foundation/api/social/posts.types';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Tappable } from '@/foundation/ui/Tappable';
import { RemoteImage } from '@/foundation/ui/RemoteImage';

interface QuoteProps {
  post: SocialPost;
  onOpenProfile(author: SocialAuthor): void;
}

/** The original post of a repost. */
export function RepostQuote({ post, onOpenProfile }: QuoteProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { author, body, media } = repostRootOf(post);
  const [picture] = media;
  if (!author.userId) {
    return (
      <View style={[styles.quote, { backgroundColor: theme.v9.bgField }]}>
        <Text style={common.subText}>{t('discover.originalGone')}</Text>
      </View>
    );
  }
  return (
    <View style={[styles.quote, { backgroundColor: theme.v9.bgField }]}>
      {picture && (
        <RemoteImage aria-hidden source={picture.url} contentFit="cover" style={styles.picture} />
      )}
      <View style={styles.words}>
        <Tappable
          aria-label={t('discover.viewProfile', { name: author.name })}
          onPress={() => onOpenProfile(author)}
        >
          <Text numberOfLines={1} style={common.fieldLabel}>
            {author.name}
          </Text>
        </Tappable>
        {body.trim() !== '' && (
          <Text numberOfLines={2} style={common.subText}>
            {body}
          </Text>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  quote: { flexDirection: 'row', gap: 10, padding: 10, borderRadius: 12 },
  picture: { width: 56, height: 56, borderRadius: 8 },
  words: { flex: 1, gap: 2, justifyContent: 'center' },
});
