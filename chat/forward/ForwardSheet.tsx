import { useRef, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { errorDetail } from '@/foundation/errors/errorText';
import { useTexts, type Translate } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { succeeds } from '@/foundation/ui/attempt';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { TYPES } from '@/platform/im/constants';
import { useAction } from '@/foundation/ui/useAction';
import type { ChatConversation } from '@/platform/im/models/conversations';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { peerOf } from '@/platform/im/conversationIds';
import { sendForward, type ForwardOrder } from './sendForward';
import { getForwardText } from './summaries';

const EMOJI = ['😀', '😂', '😊', '😍', '😭', '👍', '🎉', '❤️', '🙏', '😢', '😡', '😎'];
const LONGEST_PREVIEW = 80;

interface ForwardSheetProps {
  visible: boolean;
  messages: readonly ChatMessage[];
  targets: readonly ChatConversation[];
  /** The chats that a failed try has not reached; the next try sends to them alone. */
  onLeftOver(targets: readonly ChatConversation[]): void;
  onClose(): void;
  onSent(): void;
}

/** Shows the messages and their receivers once more, takes a note to go along, and sends. */
export function ForwardSheet(props: ForwardSheetProps) {
  const { visible, messages, targets, onLeftOver, onClose, onSent } = props;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  const field = useRef<TextInput>(null);
  const [note, setNote] = useState('');
  const [hasEmoji, setHasEmoji] = useState(false);

  const { run: send, isRunning: isSending } = useAction(async () => {
    const leftOver = await trySending({ messages, note }, targets, t);
    if (leftOver.length === 0) onSent();
    else onLeftOver(leftOver);
  }, 'forward.failed');
  const [first] = targets;
  return (
    <Sheet
      visible={visible}
      title={t('forward.sendTo')}
      isLocked={isSending}
      onClose={() => (hasEmoji ? setHasEmoji(false) : onClose())}
      footer={
        <Button
          block
          label={t('Chat.SEND')}
          loading={isSending}
          disabled={targets.length === 0}
          onPress={() => void send()}
        />
      }
    >
      <View style={styles.row}>
        {first && (
          <SystemImAvatar
            userId={first.type === TYPES.CONV_C2C ? peerOf(first.conversationID) : undefined}
            uri={first.getAvatar()}
            name={first.getShowName()}
            size={36}
          />
        )}
        <Text numberOfLines={1} style={[common.rowTitleMedium, styles.names]}>
          {targets.map((target) => target.getShowName()).join(t('forward.comma'))}
        </Text>
      </View>
      <Text
        numberOfLines={1}
        style={[common.subText, styles.preview, { backgroundColor: v9.bgPage }]}
      >
        {previewLine(messages, t)}
      </Text>
      <View style={[styles.field, { backgroundColor: v9.bgField }]}>
        <TextInput
          ref={field}
          multiline
          numberOfLines={1}
          editable={!isSending}
          value={note}
          onChangeText={setNote}
          aria-label={t('forward.note')}
          placeholder={t('forward.note')}
          placeholderTextColor={v9.textSub}
          style={[styles.input, { color: v9.textTitle }]}
        />
        <Tappable
          aria-label={t('forward.emoji')}
          aria-expanded={hasEmoji}
          disabled={isSending}
          onPress={() => setHasEmoji(!hasEmoji)}
          style={styles.emojiButton}
        >
          <Icon name={hasEmoji ? 'happy' : 'happy-outline'} color={v9.textSub} />
        </Tappable>
      </View>
      {hasEmoji && (
        <View style={styles.emojis}>
          {EMOJI.map((emoji) => (
            <Tappable
              key={emoji}
              aria-label={emoji}
              onPress={() => {
                setNote(note + emoji);
                setHasEmoji(false);
                field.current?.focus();
              }}
              style={styles.emoji}
            >
              <Text style={styles.emojiText}>{emoji}</Text>
            </Tappable>
          ))}
        </View>
      )}
    </Sheet>
  );
}

/** Tells the outcome, and gives the chats that have not got everything. */
async function trySending(
  order: ForwardOrder,
  targets: readonly ChatConversation[],
  t: Translate,
): Promise<readonly ChatConversation[]> {
  const leftOver = [...targets];
  const isSent = await succeeds(
    () => sendForward(order, targets, () => leftOver.shift()),
    (error) => {
      const refusing = targets.length > 1 ? leftOver[0]?.getShowName() : undefined;
      const message = [refusing, errorDetail(error)].filter(Boolean).join(': ');
      showThemedAlert({ title: t('forward.failed'), message });
    },
  );
  if (isSent) showToast({ type: 'success', text1: t('forward.sent') });
  return leftOver;
}

function previewLine(messages: readonly ChatMessage[], t: Translate): string {
  const [first] = messages;
  if (!first || messages.length > 1) return t('forward.count', { count: messages.length });
  const line = getForwardText(first, t);
  return line.length > LONGEST_PREVIEW ? `${line.slice(0, LONGEST_PREVIEW)}...` : line;
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  names: { flex: 1 },
  preview: { borderRadius: 10, paddingHorizontal: 12, paddingVertical: 10, overflow: 'hidden' },
  field: { flexDirection: 'row', alignItems: 'flex-end', borderRadius: 12 },
  input: {
    flex: 1,
    minHeight: 48,
    maxHeight: 112,
    paddingLeft: 14,
    paddingVertical: 13,
    ...typography.large,
    outlineWidth: 0,
  },
  emojiButton: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  emojis: { flexDirection: 'row', flexWrap: 'wrap' },
  emoji: { width: `${100 / 6}%`, height: 48, alignItems: 'center', justifyContent: 'center' },
  emojiText: { fontSize: 26, lineHeight: 34 },
});
