import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { ComposerField } from '@/chat/composer/ComposerField';
import { KEEPS_FOCUS } from '@/chat/composer/keepsFocus';
import { useTexts } from '@/foundation/i18n/texts';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { liveColors } from '@/live/liveColors';
import { sendTextMessage } from '@/live/seated/stores/barrageState';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import { COMPOSER_EMOJI } from './composerEmoji';

export interface BarrageInputProps {
  liveID: string;
  /** The page closes the emoji with a tap beside them. */
  emojiPanelVisible: boolean;
  onEmojiPanelVisibleChange(isOpen: boolean): void;
  /** The field has the keyboard, or has given it back. */
  onWriting(isWriting: boolean): void;
}

/** The longest chat line, in characters. */
const LONGEST_LINE = 200;

/** The field for chat lines. A line that could not be sent stays in it. */
export function BarrageInput(props: BarrageInputProps) {
  const { liveID, emojiPanelVisible, onEmojiPanelVisibleChange, onWriting } = props;
  const t = useTexts();
  const [text, setText] = useState('');
  const { run, isRunning } = useAction(async () => {
    await runLiveOperation(sendTextMessage, { liveID, text: text.trim() });
    // Text that was typed meanwhile belongs to the next line.
    setText((now) => (now === text ? '' : now));
    onEmojiPanelVisibleChange(false);
  }, 'live.chrome.danmakuFailed');
  const isReady = text.trim() !== '';
  const send = () => void (isReady && run());
  const write = (next: string) => {
    setText([...next].slice(0, LONGEST_LINE).join(''));
    if (emojiPanelVisible) onEmojiPanelVisibleChange(false);
  };
  return (
    <View style={styles.input}>
      {emojiPanelVisible && <EmojiGrid onChoose={(emoji) => write(text + emoji)} />}
      <View style={styles.row}>
        <View style={styles.shell}>
          <View style={styles.field}>
            <ComposerField
              isOnPicture
              hasNewLines
              label={t('seated.barrage.placeholder')}
              text={text}
              onChange={write}
              onSend={send}
              onFocus={() => onWriting(true)}
              onBlur={() => onWriting(false)}
            />
          </View>
          <Tappable
            {...KEEPS_FOCUS}
            aria-label={t('seated.barrage.emoji')}
            aria-expanded={emojiPanelVisible}
            onPress={() => onEmojiPanelVisibleChange(!emojiPanelVisible)}
            style={styles.emoji}
          >
            <Icon name="happy-outline" size={22} color={liveColors.text} />
          </Tappable>
        </View>
        {isReady && (
          <Tappable
            {...KEEPS_FOCUS}
            aria-label={t('seated.barrage.send')}
            aria-busy={isRunning}
            disabled={isRunning}
            onPress={send}
            style={[styles.send, isRunning && styles.resting]}
          >
            <Icon name="send" size={20} color={liveColors.text} />
          </Tappable>
        )}
      </View>
    </View>
  );
}

function EmojiGrid({ onChoose }: { onChoose(emoji: string): void }) {
  return (
    <ScrollView
      keyboardShouldPersistTaps="always"
      showsVerticalScrollIndicator={false}
      style={styles.panel}
      contentContainerStyle={styles.grid}
    >
      {COMPOSER_EMOJI.map((emoji) => (
        <Tappable
          {...KEEPS_FOCUS}
          key={emoji}
          aria-label={emoji}
          onPress={() => onChoose(emoji)}
          style={styles.cell}
        >
          <Text style={styles.character}>{emoji}</Text>
        </Tappable>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  input: { gap: 8, flexShrink: 1 },
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: 8 },
  shell: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'flex-end',
    borderRadius: 22,
    borderWidth: 1,
    borderColor: liveColors.line,
    backgroundColor: liveColors.shade,
  },
  field: { flex: 1, minWidth: 0, paddingVertical: 1 },
  emoji: { width: 44, height: 42, alignItems: 'center', justifyContent: 'center' },
  send: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: liveColors.brand,
  },
  resting: { opacity: 0.5 },
  panel: {
    flexGrow: 0,
    flexShrink: 1,
    alignSelf: 'flex-start',
    height: 202,
    maxWidth: '100%',
    borderRadius: 16,
    backgroundColor: liveColors.deepShade,
  },
  grid: { width: 284, flexDirection: 'row', flexWrap: 'wrap', padding: 10 },
  cell: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  character: { ...typography.headline },
});
