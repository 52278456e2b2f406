/*
 * Shows the engine's conversation list as swipeable rows under a header with a button for a new
 * chat. Rows report presses upwards, while "more" stores the conversation here and thereby opens
 * the one action sheet that all rows share. An opened row is closed by scrolling and by leaving
 * the page.
 */
import { LegendList } from '@legendapp/list/react-native';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isConversationCreateShow } from '@/chat/list/isConversationCreateShow';
import { ROW_HEIGHT } from '@/chat/list/rowStyles';
import { dismissConversationSwipeActions } from '@/chat/list/swipeRows';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { Tappable } from '@/foundation/ui/Tappable';
import { StoreName } from '@/platform/im/constants';
import { TUIConversationService } from '@/platform/im/engine';
import type { ChatConversation } from '@/platform/im/models/conversations';
import { ConversationActionsModel } from './ConversationActions';
import { ConversationPreview } from './ConversationPreview';

interface ConversationListProps {
  onPressConversation(conversation: ChatConversation): void;
  /**
   * Passed on to ScreenHeader as it is, so a page that has nowhere to go back to leaves it out.
   */
  onBack?(): void;
}

/** All conversations, newest first, for pages that bring no list of their own. None is open while it shows. */
export function ConversationList({ onPressConversation, onBack }: ConversationListProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  // Rendered in the order the store gives; nothing is sorted here, so a change of the order
  // belongs in the engine.
  const conversations = useEngineData(StoreName.CONV, 'conversationList');
  // The conversation whose sheet is open, or undefined while it is closed. Keeping it here rather
  // than in the row spares each row a sheet and lets the sheet outlive a row that is scrolled
  // away.
  const [asked, setAsked] = useState<ChatConversation>();
  // The empty list of dependencies ties this to mounting: it runs when the page appears, not with
  // each change of the conversations.
  useEffect(() => {
    // Not awaited, so the list is drawn without waiting for the switch.
    void TUIConversationService.switchConversation('');
    // The function is returned, not called: React runs it on unmounting, so that no row is left
    // marked as open once the list is gone.
    return dismissConversationSwipeActions;
  }, []);
  return (
    <View style={commonStylesFor(theme).page}>
      <ScreenHeader
        title={t('chatList.title')}
        onBack={onBack}
        right={
          <Tappable
            aria-label={t('chatList.newChat')}
            onPress={() => isConversationCreateShow.set(true)}
            style={styles.add}
          >
            <Icon name="add" color={theme.colors.textPrimary} />
          </Tappable>
        }
      />
      <LegendList
        data={conversations}
        keyExtractor={({ conversationID }) => conversationID}
        estimatedItemSize={ROW_HEIGHT}
        renderItem={({ item }: { item: ChatConversation }) => (
          <ConversationPreview
            conversation={item}
            onPress={() => onPressConversation(item)}
            onMore={() => setAsked(item)}
          />
        )}
        onScroll={dismissConversationSwipeActions}
        showsVerticalScrollIndicator={false}
        style={styles.fill}
      />
      <ConversationActionsModel conversation={asked} onClose={() => setAsked(undefined)} />
    </View>
  );
}

/**
 * The list needs flex to take the height below the header and scroll within it.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  add: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
