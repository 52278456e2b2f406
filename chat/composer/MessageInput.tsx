import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { messageMultiSelect } from '@/chat/actions/multiSelect';
import { useChatContext } from '@/chat/core/ChatContext';
import { useChatUIColors } from '@/chat/core/chatColors';
import { GROUP_ENDINGS, useGroupEnding } from '@/chat/notices/groupEndings';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { ComposerBar } from './ComposerBar';
import { composerOf } from './composers';
import { MultiSelectBar } from './MultiSelectBar';

/** The lower edge of the open conversation: the composer, or the actions for selected messages. */
export function MessageInput() {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const id = useChatContext((chat) => chat.currentConversation?.conversationID);
  const isPicking = useStore(messageMultiSelect, ({ active }) => active);
  const ending = useGroupEnding(id);
  if (isPicking) {
    return (
      <Ground>
        <MultiSelectBar key={id} />
      </Ground>
    );
  }
  if (ending) {
    return (
      <Ground>
        <View role="alert" style={styles.closed}>
          <Text style={[styles.notice, { color: v9.textSub }]}>{t(GROUP_ENDINGS[ending])}</Text>
        </View>
      </Ground>
    );
  }
  // A bar of its own for each conversation: nothing begun in one ends in another.
  return <Ground>{id && <ComposerBar key={id} composer={composerOf(id)} />}</Ground>;
}

function Ground({ children }: { children: ReactNode }) {
  const colors = useChatUIColors();
  const { bottom } = useAppSafeAreaInsets();
  const look = {
    backgroundColor: colors.inputBar,
    borderTopColor: colors.border,
    paddingBottom: bottom,
  };
  return <View style={[styles.ground, look]}>{children}</View>;
}

const styles = StyleSheet.create({
  ground: { minHeight: 60, borderTopWidth: StyleSheet.hairlineWidth },
  closed: { minHeight: 60, alignItems: 'center', justifyContent: 'center' },
  notice: { ...typography.base },
});
