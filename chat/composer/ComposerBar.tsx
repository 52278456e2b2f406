import { useEffect } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { closeOnBack } from '@/platform/device/panels';
import { hasMouse } from '@/platform/device/hasMouse';
import { ComposerField } from './ComposerField';
import { ChatComposerFigmaIcon, type ComposerIconName } from './ChatComposerFigmaIcon';
import { WRITING, type Composer } from './composer';
import { saveDrafts } from './composers';
import { EmojiPanel } from './panels/EmojiPanel';
import { KEEPS_FOCUS } from './keepsFocus';
import { removeLastChatComposerToken } from './panels/lastToken';
import { useGivenFiles } from './media/useGivenFiles';
import { ReplyPreview } from './ReplyPreview';
import { sendSticker, sendComposerDraft } from './sendComposerDraft';
import { MessageToolbox } from './panels/MessageToolbox';
import { HoldToTalk } from './voice/HoldToTalk';
import { ensureMicrophonePermission } from './voice/ensureMicrophonePermission';

export function ComposerBar({ composer }: { composer: Composer }) {
  const t = useTexts();
  const { colors, v9 } = useAppTheme().theme;
  const { text, mode, panel, replyTo, wantsFocus } = useStore(composer.state);
  const { change, conversationID, isGroup } = composer;
  const isVoice = mode === 'voice';
  const canSend = !isVoice && text.trim() !== '';
  const startTextInput = () => change(WRITING);
  const send = () => sendComposerDraft(composer);

  useGivenFiles(composer);
  useEffect(() => saveDrafts, []);
  useEffect(() => {
    if (hasMouse()) composer.change({ wantsFocus: true });
  }, [composer]);
  // Users who come back to a chat find the messages, not the open panel.
  useEffect(() => () => composer.change({ panel: null }), [composer]);
  useEffect(() => {
    if (panel) return closeOnBack(() => composer.change({ panel: null }));
  }, [composer, panel]);

  const openPanel = (next: 'emoji' | 'tools') => {
    Keyboard.dismiss();
    change({ panel: next, ...(next === 'emoji' && { mode: 'text' }) });
  };
  const startVoiceInput = async () => {
    if (!(await ensureMicrophonePermission())) return;
    Keyboard.dismiss();
    change({ mode: 'voice', panel: null });
  };

  return (
    <>
      <View style={styles.bar}>
        <ToolButton
          icon={isVoice ? 'keyboard' : 'voice'}
          label={t(isVoice ? 'composer.keyboard' : 'composer.voice')}
          onPress={() => (isVoice ? startTextInput() : void startVoiceInput())}
        />
        {isVoice ? (
          <HoldToTalk composer={composer} />
        ) : (
          <View style={[styles.shell, { backgroundColor: v9.bgCard }]}>
            {replyTo && <ReplyPreview message={replyTo} onCancel={composer.clearReply} />}
            <ComposerField
              text={text}
              onChange={composer.handleComposerTextChange}
              onSend={send}
              onFocus={() => change({ panel: null, wantsFocus: false })}
              wantsFocus={wantsFocus}
            />
          </View>
        )}
        <ToolButton
          icon={panel === 'emoji' ? 'keyboard' : 'emoji'}
          label={t(panel === 'emoji' ? 'composer.keyboard' : 'composer.emoji')}
          onPress={() => (panel === 'emoji' ? startTextInput() : openPanel('emoji'))}
        />
        {canSend ? (
          <Tappable
            {...KEEPS_FOCUS}
            aria-label={t('Chat.SEND')}
            onPress={send}
            style={styles.button}
          >
            <View style={[styles.send, { backgroundColor: v9.brand }]}>
              <Icon name="arrow-up" size={20} color={colors.textOnSolidPrimary} />
            </View>
          </Tappable>
        ) : (
          <ToolButton
            icon="more"
            label={t('composer.more')}
            isOpen={panel === 'tools'}
            onPress={() => (panel === 'tools' ? change({ panel: null }) : openPanel('tools'))}
          />
        )}
      </View>
      {panel === 'emoji' && (
        <EmojiPanel
          onSelectEmoji={(character) =>
            composer.handleComposerTextChange(composer.state.get().text + character)
          }
          onSticker={(group, name) => sendSticker(composer, group, name)}
          onDeleteEmoji={() =>
            composer.handleComposerTextChange(
              removeLastChatComposerToken(composer.state.get().text),
            )
          }
          onSubmitEditing={send}
        />
      )}
      {panel === 'tools' && (
        <MessageToolbox
          target={{ conversationID, isGroup }}
          closeToolbox={() => change({ panel: null })}
        />
      )}
    </>
  );
}

interface ToolButtonProps {
  icon: ComposerIconName;
  label: string;
  isOpen?: boolean;
  onPress(): void;
}

function ToolButton({ icon, label, isOpen, onPress }: ToolButtonProps) {
  return (
    <Tappable aria-label={label} aria-expanded={isOpen} onPress={onPress} style={styles.button}>
      <ChatComposerFigmaIcon name={icon} />
    </Tappable>
  );
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    paddingVertical: 8,
    paddingHorizontal: 4,
  },
  shell: { flex: 1, minWidth: 0, marginVertical: 2, borderRadius: 20, overflow: 'hidden' },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  send: { width: 36, height: 36, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
});
