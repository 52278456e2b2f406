import { CommonActions, useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { aiStylesFor } from '@/ai/answers/aiStyles';
import { AiWelcome } from '@/ai/answers/AiWelcome';
import { assistantOfAccount, describeAiChatError, type Assistant } from '@/ai/session/assistant';
import type { AiAssistantMessage } from '@/ai/session/aiAssistantSession';
import { AiSharePickerModal, type Shareable } from '@/ai/sharing/AiSharePickerModal';
import { buildAiShareTurnOptions } from '@/ai/sharing/shareTurns';
import { stripAiMentions } from '@/chat/composer/mentions/aiMention';
import { useStore } from '@/foundation/flow/store';
import { t, useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { attempt, toastFailure } from '@/foundation/ui/attempt';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { Tappable } from '@/foundation/ui/Tappable';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { AssistantComposer } from './AssistantComposer';
import { createAutoScroll } from './autoScroll';
import { AiMessageRow, type AiMessageActions } from './AiMessageRow';

/** The chat with the assistant. It is kept when the page closes; an answer that is still coming ends. */
export function AiAssistantScreen({ route }: ScreenProps<'AiAssistant'>) {
  const [assistant] = useState(assistantOfAccount);
  const navigation = useNavigation();
  const given = route.params?.draftPrompt?.trim() ?? '';

  const takeDraft = useEffectEvent(() => {
    if (assistant?.draft.get() === '') assistant.draft.set(stripAiMentions(given));
    navigation.dispatch(CommonActions.setParams({ draftPrompt: undefined }));
  });
  useEffect(() => {
    if (given) takeDraft();
  }, [given]);
  useEffect(() => () => assistant?.abortActiveAiAssistantRequest(), [assistant]);

  return assistant ? <Conversation assistant={assistant} /> : null;
}

const resendQuestion = (
  assistant: Assistant,
  question: AiAssistantMessage,
  text: string,
  onAgreed: () => void,
) =>
  attempt(
    () => assistant.resendAiUserMessage(question.id, text, onAgreed),
    toastFailure(describeAiChatError),
  );

function Conversation({ assistant }: { assistant: Assistant }) {
  const translate = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const styles = aiStylesFor(theme);
  const navigation = useNavigation();
  const { bottom } = useAppSafeAreaInsets();
  const { sessionId, messages } = useStore(assistant.session);
  const isBusy = useStore(assistant.activeRequest) !== null;
  const [editing, setEditing] = useState<string>();
  const [isScrolled, setScrolled] = useState(false);
  const [shownChat, setShownChat] = useState(sessionId);
  if (shownChat !== sessionId) {
    setShownChat(sessionId);
    setEditing(undefined);
    setScrolled(false);
  }
  const [shared, setShared] = useState<Shareable | null>(null);
  const [follower] = useState(createAutoScroll);
  const [tops] = useState(() => new Map<string, number>());
  const canShare = !isBusy && buildAiShareTurnOptions(messages).length > 0;

  const [deeds] = useState<AiMessageActions>(() => {
    const edit = (id?: string) => {
      follower.hold(id !== undefined);
      setEditing(id);
    };
    const resend = (question: AiAssistantMessage, text: string) =>
      // The editor closes only then, so that words that can't be sent aren't lost.
      void resendQuestion(assistant, question, text, () => {
        edit();
        follower.goToEnd();
      });
    return {
      edit({ id }) {
        edit(id);
        follower.show(tops.get(id) ?? 0);
      },
      cancelEdit: () => edit(),
      update(question, written) {
        const text = stripAiMentions(written);
        if (text) resend(question, text);
        else showToast({ type: 'info', text1: t('aiAssistant.editEmpty') });
      },
      askAgain({ id }) {
        const question = assistant.questionOf(id);
        if (question) resend(question, question.content);
      },
      share() {
        const chat = assistant.session.get();
        setShared({ chatId: chat.sessionId, turns: buildAiShareTurnOptions(chat.messages) });
      },
    };
  });
  const [onTop] = useState(() => (id: string, top: number) => void tops.set(id, top));

  return (
    <View style={common.page}>
      <ScreenHeader
        title={translate('aiAssistant.title')}
        onBack={() => navigation.goBack()}
        right={
          <Tappable
            onPress={() => navigation.navigate('AiAssistantHistory')}
            style={styles.history}
          >
            <Text style={common.headerAction}>{translate('aiAssistant.historyEntry')}</Text>
          </Tappable>
        }
        backgroundColor={theme.v9.bgPage}
        bordered={isScrolled}
      />
      <KeyboardAvoider spare={bottom}>
        <ScrollView
          key={sessionId}
          ref={(list) => follower.attach(list)}
          onScroll={(event) => {
            follower.onScroll(event);
            setScrolled(event.nativeEvent.contentOffset.y > 0);
          }}
          onLayout={follower.onLayout}
          onContentSizeChange={follower.onContentSizeChange}
          scrollEventThrottle={16}
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode="on-drag"
          style={styles.fill}
          contentContainerStyle={styles.list}
        >
          {messages.length === 0 && <AiWelcome onPickPrompt={assistant.draft.set} />}
          {messages.map((message, at) => (
            <AiMessageRow
              key={message.id}
              message={message}
              isLast={at === messages.length - 1}
              isEditing={editing === message.id}
              isBusy={isBusy}
              canShare={canShare}
              deeds={deeds}
              onTop={onTop}
            />
          ))}
        </ScrollView>
        <AssistantComposer
          assistant={assistant}
          onSent={() => {
            deeds.cancelEdit();
            follower.goToEnd();
          }}
        />
      </KeyboardAvoider>
      <AiSharePickerModal chat={shared} onClose={() => setShared(null)} />
    </View>
  );
}
