import { StackActions } from '@react-navigation/native';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { runAfterInteractions } from '@/foundation/ui/page/runAfterInteractions';
import { hostHook } from '@/foundation/navigation/hostHooks';

const MODAL_CLOSES_MS = 150;

/** Closes the chat and all pages above it; false when no chat is on top of the app. */
export function closeChatOverlayIfActive(): boolean {
  const state = navigationRef.isReady() ? navigationRef.getRootState() : undefined;
  if (state?.routes[state.index]?.name !== 'ChatOverlay') return false;
  // The overlay itself, not the newest of the pages in it.
  navigationRef.dispatch({ ...StackActions.pop(), target: state.key });
  return true;
}

/** Returns to the conversation list after leaving a group in its settings. */
export function leaveChatToConversationList(): void {
  if (closeChatOverlayIfActive() || !navigationRef.isReady()) return;
  navigationRef.navigate('Main', { screen: 'ChatTab', params: { screen: 'ConversationList' } });
}

/** Opens the search of a chat: above the chat when it is open, else on its own. */
function navigateToChatSearch(id: string): void {
  const conversationID = id.trim();
  if (!conversationID) return;
  const search = hostHook('__onChatSearch');
  if (search) search(conversationID);
  else if (navigationRef.isReady()) {
    const params = { conversationID };
    navigationRef.navigate('ChatOverlay', { screen: 'ChatSearch', params });
  }
}

/** Runs something that wouldn't be seen, or would be closed, while a modal closes. */
function runAfterNativeModalClosed(callback: () => void): void {
  runAfterInteractions(() => setTimeout(callback, MODAL_CLOSES_MS));
}

export function navigateToChatSearchThenDismissModal(id: string, dismiss: () => void): void {
  if (!id.trim()) return;
  navigateToChatSearch(id);
  runAfterNativeModalClosed(dismiss);
}
