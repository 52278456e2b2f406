import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { AI_CHAT_MAX_ATTACHMENTS } from '@/ai/attachments/attachmentRules';
import { chooseAttachments } from '@/ai/attachments/chooseAttachments';
import { PendingAttachments } from '@/ai/attachments/PendingAttachments';
import type { Assistant } from '@/ai/session/assistant';
import { ComposerField } from '@/chat/composer/ComposerField';
import { KEEPS_FOCUS } from '@/chat/composer/keepsFocus';
import { hasAssistantModel } from '@/foundation/config/appConfig';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';

/** "Stop" replaces "Send" at the same place, so the second half of a double tap is ignored. */
const DOUBLE_TAP_MS = 350;

interface AssistantComposerProps {
  assistant: Assistant;
  onSent: () => void;
}

/** The field for the next question, with the button that stops the present answer. */
export function AssistantComposer({ assistant, onSent }: AssistantComposerProps) {
  const t = useTexts();
  const { v9, colors } = useAppTheme().theme;
  const { bottom } = useAppSafeAreaInsets();
  const text = useStore(assistant.draft);
  const files = useStore(assistant.pending.list);
  const isBusy = useStore(assistant.activeRequest) !== null;
  const isFull = files.length >= AI_CHAT_MAX_ATTACHMENTS;
  const hasAll = files.every(({ uploaded }) => uploaded);
  const canSend = hasAll && (text.trim() !== '' || files.length > 0);
  const sentAt = useRef(0);
  const send = () => {
    if (!assistant.sendAiPrompt()) return;
    sentAt.current = Date.now();
    onSent();
  };
  const stop = () => {
    if (Date.now() - sentAt.current > DOUBLE_TAP_MS) assistant.abortActiveAiAssistantRequest();
  };
  const ground = { backgroundColor: v9.bgTabBar, borderTopColor: v9.divider };
  return (
    <View style={[styles.ground, ground, { paddingBottom: bottom }]}>
      <PendingAttachments files={files} onRemove={assistant.pending.remove} />
      <View style={styles.bar}>
        <Tappable
          aria-label={t('aiAssistant.attach')}
          disabled={isBusy || isFull}
          onPress={() => chooseAttachments(assistant.pending)}
          style={[styles.button, (isBusy || isFull) && styles.resting]}
        >
          <Icon name="attach-outline" color={v9.textSub} />
        </Tappable>
        <View style={[styles.shell, { backgroundColor: v9.bgCard }]}>
          <ComposerField
            label={t(
              hasAssistantModel() ? 'aiAssistant.placeholder' : 'aiAssistant.helpPlaceholder',
            )}
            text={text}
            onChange={assistant.draft.set}
            onSend={send}
          />
        </View>
        {isBusy ? (
          <Tappable aria-label={t('aiAssistant.stop')} onPress={stop} style={styles.button}>
            <View style={[styles.round, { backgroundColor: v9.textTitle }]}>
              <Icon name="stop" size={16} color={v9.bgCard} />
            </View>
          </Tappable>
        ) : (
          <Tappable
            {...KEEPS_FOCUS}
            aria-label={t('aiAssistant.send')}
            disabled={!canSend}
            onPress={send}
            style={[styles.button, !canSend && styles.resting]}
          >
            <View style={[styles.round, { backgroundColor: v9.brand }]}>
              <Icon name="arrow-up" size={20} color={colors.textOnSolidPrimary} />
            </View>
          </Tappable>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  ground: { borderTopWidth: StyleSheet.hairlineWidth },
  bar: { flexDirection: 'row', alignItems: 'flex-end', paddingVertical: 8, paddingHorizontal: 4 },
  shell: { flex: 1, minWidth: 0, marginVertical: 2, borderRadius: 20, overflow: 'hidden' },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  resting: { opacity: 0.4 },
  round: {
    width: 36,
    height: 36,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
