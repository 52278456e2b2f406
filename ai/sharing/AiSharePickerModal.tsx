/*
 * Shows a sheet in which parts of a chat are ticked and turned into a link on the clipboard.
 * `AiSharePickerModal` runs the request, `ShareTurnPicker` holds the ticked keys, and `Turn` draws
 * one row. The choice goes up through `onShare`; `isRunning` comes back down, and locks the sheet
 * and disables the rows until the request is over.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { createAiShare } from '@/foundation/api/assistant/sharing';
import { markdownToPlainText } from '@/ai/answers/markdown';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { Tappable } from '@/foundation/ui/Tappable';
import { Tick } from '@/foundation/ui/Tick';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { writeClipboard } from '@/platform/device/clipboard';
import type { AiShareTurn } from './shareTurns';

/** A chat of which parts may be shown to others. */
export interface Shareable {
  chatId: string;
  turns: readonly AiShareTurn[];
}

/**
 * The sheet has no open state of its own: it is visible as long as `chat` is set, so `onClose` has
 * to lead to null.
 */
interface AiSharePickerProps {
  /** Null while the sheet is closed. */
  chat: Shareable | null;
  onClose: () => void;
}

/** Lets the user choose questions with their answers, and copies a public link to them. */
export function AiSharePickerModal({ chat, onClose }: AiSharePickerProps) {
  const t = useTexts();
  // The order matters: if creating the share or writing the clipboard fails, the steps after it
  // are skipped, and the sheet stays open with its ticks for another try.
  const share = useAction(async (chatId: string, turns: readonly AiShareTurn[]) => {
    await writeClipboard(await createAiShare(chatId, turns));
    onClose();
    showToast({ type: 'success', text1: t('aiAssistant.shareCopied') });
  }, 'aiAssistant.shareFailed');
  return (
    <Sheet visible={chat !== null} isLocked={share.isRunning} onClose={onClose}>
      {chat && (
        <ShareTurnPicker
          key={chat.chatId}
          turns={chat.turns}
          isSharing={share.isRunning}
          onShare={(turns) => void share.run(chat.chatId, turns)}
          onClose={onClose}
        />
      )}
    </Sheet>
  );
}

interface ChoiceProps {
  turns: readonly AiShareTurn[];
  isSharing: boolean;
  /**
   * Gets the chosen turns in the order of the chat; the button is disabled while there are none.
   */
  onShare: (chosen: readonly AiShareTurn[]) => void;
  onClose: () => void;
}

/**
 * Mounted with the id of the chat as its key, so another chat starts with a fresh choice instead
 * of keys from the last one.
 */
function ShareTurnPicker({ turns, isSharing, onShare, onClose }: ChoiceProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  // Starts with the last turn ticked. Without turns the choice is empty, and the share button
  // stays disabled.
  const [chosen, setChosen] = useState<readonly string[]>(() =>
    turns.slice(-1).map(({ key }) => key),
  );
  // A new key goes to the end, so `chosen` is in the order of ticking. The share button filters
  // `turns` instead: ticking the third and then the first still shares the first before the third.
  const toggle = (key: string) =>
    setChosen((all) => (all.includes(key) ? all.filter((one) => one !== key) : [...all, key]));
  return (
    <>
      <View style={styles.head}>
        <Text role="heading" style={[common.headerTitle, styles.centred]}>
          {t('aiAssistant.shareTitle')}
        </Text>
        <Text style={[common.subText, styles.centred]}>{t('aiAssistant.shareHint')}</Text>
      </View>
      <ScrollView style={styles.list} contentContainerStyle={styles.turns}>
        {turns.map((turn, at) => (
          <Turn
            key={turn.key}
            turn={turn}
            title={t('aiAssistant.shareTurnIndex', { index: at + 1 })}
            isChosen={chosen.includes(turn.key)}
            disabled={isSharing}
            onPress={() => toggle(turn.key)}
          />
        ))}
      </ScrollView>
      <View style={styles.buttons}>
        <Button
          kind="tonal"
          label={t('aiAssistant.shareCancel')}
          disabled={isSharing}
          onPress={onClose}
          style={styles.button}
        />
        <Button
          label={t('aiAssistant.shareGenerate')}
          disabled={chosen.length === 0}
          loading={isSharing}
          onPress={() => onShare(turns.filter(({ key }) => chosen.includes(key)))}
          style={styles.button}
        />
      </View>
    </>
  );
}

interface TurnProps {
  turn: AiShareTurn;
  /**
   * Counts from 1, by the place in the whole list and not among the chosen turns.
   */
  title: string;
  isChosen: boolean;
  disabled: boolean;
  onPress: () => void;
}

/**
 * Without `q` the file names take its place; with both, the names get a line of their own. `a` is
 * cut to 300 characters before its Markdown is converted, which bounds the work for long texts in
 * a list.
 */
function Turn({ turn: { q, a, attachments = [] }, title, isChosen, disabled, onPress }: TurnProps) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  // An empty string when there are no attachments, which also hides the extra line below.
  const files = attachments.map(({ name }) => name).join(' · ');
  return (
    <Tappable
      role="checkbox"
      aria-checked={isChosen}
      disabled={disabled}
      onPress={onPress}
      style={[
        styles.turn,
        { backgroundColor: v9.bgPage, borderColor: isChosen ? v9.brand : 'transparent' },
      ]}
    >
      <View style={styles.texts}>
        <Text style={common.subText}>{title}</Text>
        <Text numberOfLines={2} style={[common.bodyText, styles.question]}>
          {q || files}
        </Text>
        {q && files ? (
          <Text numberOfLines={1} style={common.subText}>
            {files}
          </Text>
        ) : null}
        <Text numberOfLines={3} style={common.subText}>
          {markdownToPlainText(a.slice(0, 300))}
        </Text>
      </View>
      <Tick isOn={isChosen} />
    </Tappable>
  );
}

/**
 * `list` is only as high as its rows and shrinks when space is short, so that it scrolls between
 * the heading and the buttons. `turn` keeps its border width in both states and only the colour
 * changes, so ticking doesn't move the content.
 */
const styles = StyleSheet.create({
  head: { gap: 4, paddingTop: 4 },
  centred: { textAlign: 'center' },
  list: { flexGrow: 0, flexShrink: 1 },
  turns: { gap: 10 },
  turn: { flexDirection: 'row', gap: 12, padding: 14, borderRadius: 14, borderWidth: 1.5 },
  texts: { flex: 1, minWidth: 0, gap: 4 },
  question: { fontWeight: '600' },
  buttons: { flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});
