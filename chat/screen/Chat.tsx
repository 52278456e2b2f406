/*
 * Lays out a chat from top to bottom: the given header, the given message list and the composer,
 * with message actions and forwarding beside them. All of it lies inside ChatProvider, through
 * which the parts share the chat's state.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { MessageActions } from '@/chat/actions/MessageActions';
import { MessageInput } from '@/chat/composer/MessageInput';
import { MentionPicker } from '@/chat/composer/mentions/MentionPicker';
import { ChatProvider } from '@/chat/core/ChatContext';
import { useChatUIColors } from '@/chat/core/chatColors';
import type { ChatProperties } from '@/chat/core/chatState';
import { ForwardSelector } from '@/chat/forward/ForwardSelector';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';

/**
 * Header and list are left to the caller, so different screens can share this frame. What remains
 * of the props goes to ChatProvider unchanged.
 */
interface ChatProps extends ChatProperties {
  header: ReactNode;
  messageList: ReactNode;
}

/** The open conversation: its messages between a header and the composer. */
export function Chat({ header, messageList, ...properties }: ChatProps) {
  const colors = useChatUIColors();
  const { bottom } = useAppSafeAreaInsets();
  // The two elements are created outside but mounted below ChatProvider, so they can use
  // useChatContext. MentionPicker shares the box of the messages, and the composer follows below
  // that box.
  return (
    <ChatProvider {...properties}>
      <View style={[styles.fill, { backgroundColor: colors.surface }]}>
        <KeyboardAvoider spare={bottom}>
          {header}
          <View style={styles.fill}>
            {messageList}
            <MentionPicker />
          </View>
          <MessageInput />
          <MessageActions />
          <ForwardSelector />
        </KeyboardAvoider>
      </View>
    </ChatProvider>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
