import { StyleSheet, Text, View } from 'react-native';
import { bubbleCorners } from '@/chat/kinds/bubble/bubbleShape';
import type { ElementProps } from '@/chat/kinds/messageKind';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import type { TYPES } from '@/platform/im/constants';
import { chatAccents } from '@/chat/core/chatColors';
import { shownAbstractLine } from './abstractLine';

const MOST_LINES = 4;

/** A forwarded history in a chat: its title and its first lines. */
export function MergerMessageBubble({ message, ...joins }: ElementProps<typeof TYPES.MSG_MERGER>) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { title, compatibleText, abstractList } = message.payload;
  const lines = abstractList.length > 0 ? abstractList : [t('forward.message')];
  return (
    <View
      style={[
        styles.card,
        bubbleCorners(message, joins),
        { backgroundColor: v9.bgCard, borderColor: v9.dividerSoft },
      ]}
    >
      <View style={styles.accent} />
      <Text numberOfLines={1} style={[styles.title, { color: v9.textTitle }]}>
        {title || compatibleText || t('forward.history')}
      </Text>
      <View>
        {lines.slice(0, MOST_LINES).map((line, at) => (
          // The index is a safe key: two lines may be equal, and they never change places.
          <Text key={at} numberOfLines={1} style={[styles.line, { color: v9.textSub }]}>
            {shownAbstractLine(line, t)}
          </Text>
        ))}
      </View>
      <Text style={[styles.foot, { color: v9.textSub, borderTopColor: v9.dividerSoft }]}>
        {t('forward.history')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    width: 260,
    maxWidth: '100%',
    overflow: 'hidden',
    borderWidth: StyleSheet.hairlineWidth,
    paddingLeft: 16,
    paddingRight: 14,
    paddingTop: 10,
    gap: 4,
  },
  accent: {
    position: 'absolute',
    left: 0,
    top: 0,
    bottom: 0,
    width: 4,
    backgroundColor: chatAccents.history,
  },
  title: { ...typography.body, fontWeight: '600' },
  line: { ...typography.small },
  foot: {
    borderTopWidth: StyleSheet.hairlineWidth,
    marginTop: 4,
    paddingVertical: 6,
    ...typography.caption,
  },
});
