import { StyleSheet, Text, View } from 'react-native';
import { ChatPicture } from '@/chat/media/ChatPicture';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { isOwnFile } from '@/platform/config/ownFile';

interface ShareCardProps {
  coverUrl?: string;
  /** Stands for a missing cover. */
  icon: IconName;
  tag: string;
  title: string;
  host?: string;
  onPress(): void;
  onLongPress?(): void;
}

/** A card that recommends a live room or a replay. */
export function ShareCard(props: ShareCardProps) {
  const { coverUrl, icon, tag, title, host, onPress, onLongPress } = props;
  const { v9, colors } = useAppTheme().theme;
  return (
    <Tappable
      feedback="highlight"
      onPress={onPress}
      onLongPress={onLongPress}
      style={[styles.card, { backgroundColor: v9.bgCard, borderColor: v9.divider }]}
    >
      {coverUrl && isOwnFile(coverUrl) ? (
        <ChatPicture source={coverUrl} contentFit="cover" style={styles.cover} />
      ) : (
        <View style={[styles.cover, styles.tile, { backgroundColor: v9.brand }]}>
          <Icon name={icon} size={28} color={colors.textOnSolidPrimary} />
        </View>
      )}
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[styles.tag, { color: v9.brandDeep }]}>
          {tag}
        </Text>
        <Text numberOfLines={2} style={[styles.title, { color: v9.textTitle }]}>
          {title}
        </Text>
        {host ? (
          <Text numberOfLines={1} style={[styles.host, { color: v9.textSub }]}>
            {host}
          </Text>
        ) : null}
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  card: {
    width: 248,
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 10,
    borderRadius: 16,
    borderWidth: StyleSheet.hairlineWidth,
  },
  cover: { width: 64, height: 64, borderRadius: 10 },
  tile: { alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, gap: 2 },
  tag: { ...typography.caption, fontWeight: '600' },
  title: { ...typography.base, fontWeight: '600' },
  host: { ...typography.caption },
});
