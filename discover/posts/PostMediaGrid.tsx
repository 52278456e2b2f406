import { StyleSheet, Text, View } from 'react-native';
import { showPictures } from '@/chat/media/mediaPreview';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors, typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { RemoteImage } from '@/foundation/ui/RemoteImage';

interface PostMediaGridProps {
  post: SocialPost;
  width: number;
  radius?: number;
}

const GAP = 4;
const MAX_ITEMS = 9;
const SINGLE = 0.625;

/** Opens the pictures of a post over the whole screen; saved ones bear the author's name. */
function openImagePreview({ media, author }: SocialPost, index: number): void {
  const pictures = media.map(({ url, width = 0, height = 0 }) => ({
    messageId: '',
    url,
    width,
    height,
    type: /\.gif($|[?#])/i.test(url) ? ('gif' as const) : ('image' as const),
  }));
  showPictures(pictures, index, { name: author.name });
}

const columnsFor = (count: number) => (count === 1 ? 1 : count === 2 || count === 4 ? 2 : 3);

/** The pictures of a post; a tap shows them whole. */
export function PostMediaGrid({ post, width, radius = 8 }: PostMediaGridProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { media } = post;
  const shown = media.slice(0, MAX_ITEMS);
  if (shown.length === 0 || width <= 0) return null;
  const columns = columnsFor(shown.length);
  const side = Math.floor((width - GAP * (columns - 1)) / columns);
  const height = shown.length === 1 ? Math.round(side * SINGLE) : side;
  return (
    <View style={[styles.grid, { width }]}>
      {shown.map(({ url }, index) => (
        <Tappable
          key={index}
          aria-label={t('discover.photo', { at: index + 1, count: media.length })}
          onPress={() => openImagePreview(post, index)}
          style={[
            styles.cell,
            { width: side, height, borderRadius: radius, backgroundColor: v9.bgField },
          ]}
        >
          <RemoteImage source={url} contentFit="cover" style={StyleSheet.absoluteFill} />
          {index === MAX_ITEMS - 1 && media.length > MAX_ITEMS && (
            <View style={styles.veil}>
              <Text style={styles.more}>+{media.length - MAX_ITEMS}</Text>
            </View>
          )}
        </Tappable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: GAP },
  cell: { overflow: 'hidden' },
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: fixedColors.veil,
  },
  more: { color: fixedColors.white, ...typography.heading, fontWeight: '600' },
});
