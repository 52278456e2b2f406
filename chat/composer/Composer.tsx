import { useState } from 'react';
import { Platform, StyleSheet, Text, TextInput, View } from 'react-native';
import { useChatContext } from '@/chat/core/ChatContext';
import { requestChatFollowLatest } from '@/chat/core/followLatest';
import { chatSendGuardNotice } from '@/chat/sending/sendGuardNotice';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useChatUIColors } from '@/chat/core/chatColors';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts';
import { TUIChatService } from '@/platform/im/engine';
import { pickFromAlbum } from '@/platform/media/pickers';

const MOST_IMAGES = 9;

/** Where a message is written. Texts and pictures go out; the rest of the tools come to this place. */
export function Composer() {
  const { currentConversation, sendTextMessage } = useChatContext();
  const t = useTexts();
  const colors = useChatUIColors();
  const { v9 } = useAppTheme().theme;
  const { bottom } = useAppSafeAreaInsets();
  const notice = useStore(chatSendGuardNotice);
  const [text, setText] = useState('');
  const canSend = text.trim() !== '';
  const conversationID = currentConversation?.conversationID ?? '';

  const isDissolved =
    notice?.reason === 'group-dissolved' && notice.conversationID === conversationID;
  if (isDissolved) {
    return (
      <View
        style={[styles.closed, { backgroundColor: colors.inputBar, paddingBottom: bottom + 16 }]}
      >
        <Text style={{ color: v9.textSub }}>{t('chat.groupDissolved')}</Text>
      </View>
    );
  }

  const send = () => {
    if (!canSend) return;
    sendTextMessage(text.trim());
    setText('');
    requestChatFollowLatest({ conversationID, source: 'text-send' });
  };
  const sendImages = async () => {
    try {
      const images = await pickFromAlbum({ kinds: ['image'], most: MOST_IMAGES });
      if (images.length > 0) requestChatFollowLatest({ conversationID, source: 'media-send' });
      for (const file of images) {
        // Each stands in the list at once; a failed one says so there.
        TUIChatService.sendImageMessage({ payload: { file } }).catch(() => undefined);
      }
    } catch (error) {
      console.warn('[chat] album not opened', error);
      showToast({ type: 'error', text1: t('common.photoLibraryUnavailable') });
    }
  };

  return (
    <View
      style={[
        styles.bar,
        {
          backgroundColor: colors.inputBar,
          borderTopColor: colors.border,
          paddingBottom: bottom + 8,
        },
      ]}
    >
      <Tappable aria-label={t('Chat.ALBUM')} onPress={() => void sendImages()} style={styles.tool}>
        <Icon name="image-outline" size={26} color={v9.textSub} />
      </Tappable>
      <TextInput
        multiline
        // A browser gives a field two lines unless told otherwise.
        numberOfLines={1}
        value={text}
        onChangeText={setText}
        aria-label={t('Chat.INPUT_PLACEHOLDER')}
        placeholder={t('Chat.INPUT_PLACEHOLDER')}
        placeholderTextColor={v9.textSub}
        // With a hardware keyboard Enter sends and Shift+Enter begins a new line.
        onKeyPress={(event) => {
          const { key, shiftKey, isComposing } = event.nativeEvent as {
            key: string;
            shiftKey?: boolean;
            isComposing?: boolean;
          };
          if (Platform.OS !== 'web' || key !== 'Enter' || shiftKey || isComposing) return;
          event.preventDefault();
          send();
        }}
        style={[styles.field, { backgroundColor: v9.bgCard, color: v9.textTitle }]}
      />
      <Tappable
        aria-label={t('Chat.SEND')}
        aria-disabled={!canSend}
        disabled={!canSend}
        onPress={send}
        style={[styles.send, { backgroundColor: canSend ? v9.brand : v9.bgField }]}
      >
        <Icon name="arrow-up" size={22} color={canSend ? '#FFFFFF' : v9.textSub} />
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: 6,
    paddingTop: 8,
    paddingHorizontal: 8,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  tool: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  field: {
    flex: 1,
    minHeight: 44,
    maxHeight: 132,
    borderRadius: 22,
    paddingHorizontal: 16,
    paddingTop: 11,
    paddingBottom: 11,
    fontSize: 16,
    lineHeight: 22,
    outlineWidth: 0,
  },
  send: { width: 44, height: 44, borderRadius: 22, alignItems: 'center', justifyContent: 'center' },
  closed: { padding: 16, alignItems: 'center' },
});
