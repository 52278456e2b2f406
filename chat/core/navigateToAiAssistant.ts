import { navigationRef } from '@/foundation/navigation/navigationRef';

/** Opens the assistant, with a text in its field if there is one; false while no screen can show it. */
export function navigateToAiAssistant({ draftPrompt }: { draftPrompt?: string } = {}): boolean {
  if (!navigationRef.isReady()) return false;
  navigationRef.navigate('AiAssistant', { draftPrompt });
  return true;
}
