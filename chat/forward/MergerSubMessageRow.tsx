import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { MessageContent } from '@/chat/kinds/bubble/MessageContent';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { timeZone } from '@/foundation/time/present';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { senderNameOf } from '@/foundation/people/shownNick';
import { TYPES, type MessageType } from '@/platform/im/constants';
import { resolveMergerSubMessageTime, shownModel } from './mergerSubMessageRows';
import { canResolveMergerSubMessageContent, type MergerSubMessage } from './mergerSubMessage';

const LABELS: Partial<Record<MessageType, PlainTextKey>> = {
  [TYPES.MSG_MERGER]: 'history.openNested',
  [TYPES.MSG_IMAGE]: 'history.viewImage',
  [TYPES.MSG_FILE]: 'history.openFile',
  [TYPES.MSG_FACE]: 'history.viewSticker',
};

interface HistoryRowProps {
  message: MergerSubMessage;
  /** The row's own. */
  ID: string;
  isBusy: boolean;
  onPress(): void;
}

/** A message of a forwarded history: its sender, time and content. */
export function MergerSubMessageRow({ message, ID, isBusy, onPress }: HistoryRowProps) {
  const t = useTexts();
  const zone = useStore(timeZone);
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { from, avatar, time, type } = message;
  const sender = senderNameOf(message, t);
  const isWhole = canResolveMergerSubMessageContent(message);
  const label = LABELS[type];
  const small = [common.subText, styles.small];
  return (
    <View style={styles.row}>
      <SystemImAvatar userId={from} uri={avatar} name={sender} size={36} />
      <View style={styles.column}>
        <View style={styles.head}>
          <Text numberOfLines={1} style={[small, styles.name]}>
            {sender}
          </Text>
          <Text style={small}>{resolveMergerSubMessageTime(time, zone)}</Text>
        </View>
        <Tappable
          aria-label={label && t(label)}
          aria-busy={isBusy}
          disabled={isBusy}
          onPress={onPress}
          style={styles.content}
        >
          <MessageContent message={shownModel(message, ID, t)} />
          {!isWhole && (
            <View style={styles.reload}>
              {isBusy && <ActivityIndicator size="small" color={theme.v9.textSub} />}
              <Text style={[small, { color: theme.v9.brandDeep }]}>{t('history.reload')}</Text>
            </View>
          )}
        </Tappable>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingVertical: 8 },
  column: { flex: 1, gap: 4, alignItems: 'flex-start' },
  head: { alignSelf: 'stretch', flexDirection: 'row', justifyContent: 'space-between', gap: 8 },
  small: { ...typography.caption },
  name: { flexShrink: 1 },
  content: { maxWidth: '100%' },
  reload: { minHeight: 28, flexDirection: 'row', alignItems: 'center', gap: 6 },
});
