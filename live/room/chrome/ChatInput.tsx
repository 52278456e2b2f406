import { useState } from 'react';
import { Keyboard, StyleSheet, TextInput, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { liveColors } from '@/live/liveColors';
import type { LiveChat } from '@/live/room/chat';
import { MAX_CHAT_LENGTH } from '@/live/room/liveDataMessage';

interface ChatInputProps {
  chat: LiveChat;
  /** Sends a line and shows a failure; returns whether it was sent. */
  onSend(text: string): Promise<boolean>;
  onWriting(isWriting: boolean): void;
}

/** The field for chat lines. A line that could not be sent stays in it. */
export function ChatInput({ chat, onSend, onWriting }: ChatInputProps) {
  const t = useTexts();
  const isSending = useStore(chat.isSending);
  const [text, setText] = useState('');
  const isReady = text.trim() !== '' && !isSending;
  const submit = async () => {
    Keyboard.dismiss();
    if (!isReady) return;
    const isSent = await onSend(text);
    // Text that was typed meanwhile belongs to the next line.
    if (isSent) setText((now) => (now === text ? '' : now));
  };
  return (
    <View style={styles.bar}>
      <TextInput
        aria-label={t('live.chrome.inputPlaceholder')}
        enterKeyHint="send"
        maxLength={MAX_CHAT_LENGTH}
        placeholder={t('live.chrome.inputPlaceholder')}
        placeholderTextColor={liveColors.quiet}
        submitBehavior="blurAndSubmit"
        value={text}
        onChangeText={setText}
        onFocus={() => onWriting(true)}
        onBlur={() => onWriting(false)}
        onSubmitEditing={() => void submit()}
        style={styles.input}
      />
      <Tappable
        aria-label={t('live.chrome.send')}
        aria-busy={isSending}
        disabled={isSending}
        onPress={() => void submit()}
        style={[styles.send, !isReady && styles.resting]}
      >
        <Icon name="send" size={20} color={liveColors.text} />
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', gap: 8 },
  input: {
    flex: 1,
    minWidth: 0,
    height: 46,
    paddingHorizontal: 16,
    paddingVertical: 0,
    borderRadius: 23,
    borderWidth: 1,
    borderColor: liveColors.line,
    backgroundColor: liveColors.shade,
    color: liveColors.text,
    fontSize: typography.body.fontSize,
    outlineWidth: 0,
  },
  send: {
    width: 46,
    height: 46,
    borderRadius: 23,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: liveColors.brand,
  },
  resting: { opacity: 0.5 },
});
