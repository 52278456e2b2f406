import { memo } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { aiStylesFor } from '@/ai/answers/aiStyles';
import { AiMarkdownBody } from '@/ai/answers/AiMarkdownBody';
import { AiReferencesSection } from '@/ai/answers/AiReferencesSection';
import { AiThinkingCard } from '@/ai/answers/AiThinkingCard';
import { isAiChatImage } from '@/ai/attachments/documentAnalysisHint';
import { QuestionAttachments } from '@/ai/attachments/QuestionAttachments';
import type { AiAssistantMessage } from '@/ai/session/aiAssistantSession';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { copyAnswer } from './copyAnswer';
import { QuestionEditCard } from './QuestionEditCard';

/** The actions for messages of the assistant's chat. */
export interface AiMessageActions {
  edit(message: AiAssistantMessage): void;
  cancelEdit(): void;
  update(message: AiAssistantMessage, text: string): void;
  askAgain(answer: AiAssistantMessage): void;
  share(): void;
}

interface MessageRowProps {
  message: AiAssistantMessage;
  isLast: boolean;
  isEditing: boolean;
  isBusy: boolean;
  canShare: boolean;
  deeds: AiMessageActions;
  onTop: (id: string, top: number) => void;
}

const LONG = 280;

/** Tables, code and long answers get the full width. */
const isWide = ({ role, content }: AiAssistantMessage) =>
  role === 'assistant' &&
  (content.length > LONG || content.includes('|') || content.includes('```'));

/** A question or an answer with its actions. Renders again only when it changes. */
export const AiMessageRow = memo(function MessageRow(props: MessageRowProps) {
  const { message, isEditing, isBusy, deeds, onTop } = props;
  const styles = aiStylesFor(useAppTheme().theme);
  const isMine = message.role === 'user';
  const hasGallery = (message.attachments ?? []).filter(isAiChatImage).length > 1;
  return (
    <View
      onLayout={({ nativeEvent }) => onTop(message.id, nativeEvent.layout.y)}
      style={[
        styles.message,
        isMine ? styles.mine : styles.theirs,
        (isEditing || isWide(message)) && styles.wide,
        hasGallery && styles.gallery,
      ]}
    >
      {isEditing ? (
        <QuestionEditCard
          text={message.content}
          isBusy={isBusy}
          onCancel={deeds.cancelEdit}
          onUpdate={(text) => deeds.update(message, text)}
        />
      ) : (
        <>
          {isMine ? <Question message={message} /> : <Answer message={message} />}
          {!message.isStreaming && <Actions {...props} />}
        </>
      )}
    </View>
  );
});

function Question({ message: { content, attachments = [] } }: { message: AiAssistantMessage }) {
  const t = useTexts();
  const styles = aiStylesFor(useAppTheme().theme);
  const hasFiles = attachments.length > 0;
  const isSilent = hasFiles && content.trim() === t('aiAssistant.attachmentOnlyPrompt');
  return (
    <View style={[styles.bubble, hasFiles ? styles.myFiles : styles.myBubble]}>
      {hasFiles && <QuestionAttachments files={attachments} />}
      {!isSilent && (
        <Text selectable style={hasFiles ? styles.questionBesideFiles : styles.question}>
          {content}
        </Text>
      )}
    </View>
  );
}

function Answer({ message }: { message: AiAssistantMessage }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const styles = aiStylesFor(theme);
  const { content, isStreaming, thought, toolName, references = [], error } = message;
  const isAwaited = isStreaming && content === '';
  return (
    <View style={[styles.line, isWide(message) && styles.bubbleWide]}>
      <View style={styles.avatar}>
        <Icon name="sparkles" size={18} color={theme.colors.textOnSolidPrimary} />
      </View>
      <View style={[styles.bubble, styles.theirBubble, isWide(message) && styles.bubbleWide]}>
        {isStreaming && toolName ? (
          <Text style={styles.tool}>{t('aiAssistant.toolRunning')}</Text>
        ) : null}
        {isAwaited && thought !== undefined && (
          <AiThinkingCard thought={thought} fallback={t('aiAssistant.thinking')} />
        )}
        {isAwaited && thought === undefined && (
          <ActivityIndicator
            aria-label={t('aiAssistant.thinking')}
            size="small"
            color={theme.v9.brandDeep}
            style={styles.wait}
          />
        )}
        {content !== '' && <AiMarkdownBody content={content} isGrowing={isStreaming} />}
        {!isStreaming && content === '' && !error && <Text style={styles.tool}>…</Text>}
        <AiReferencesSection references={references} />
        {error ? (
          <Text role="alert" style={styles.error}>
            {error}
          </Text>
        ) : null}
      </View>
    </View>
  );
}

function Actions({ message, isLast, isBusy, canShare, deeds }: MessageRowProps) {
  const t = useTexts();
  const styles = aiStylesFor(useAppTheme().theme);
  const { role, content, error } = message;
  const isMine = role === 'user';
  const hasText = content.trim() !== '';
  return (
    <View style={[styles.actions, !isMine && styles.theirActions]}>
      {hasText && <Action label={t('aiAssistant.copy')} onPress={() => void copyAnswer(content)} />}
      {isMine && (
        <Action
          label={t('aiAssistant.edit')}
          disabled={isBusy}
          onPress={() => deeds.edit(message)}
        />
      )}
      {!isMine && hasText && !error && (
        <Action
          label={t('aiAssistant.share')}
          disabled={isBusy || !canShare}
          onPress={deeds.share}
        />
      )}
      {!isMine && !error && isLast && (
        <Action
          label={t('aiAssistant.regenerate')}
          disabled={isBusy}
          onPress={() => deeds.askAgain(message)}
        />
      )}
      {!isMine && error ? (
        <Action
          isDanger
          label={t('aiAssistant.retry')}
          disabled={isBusy}
          onPress={() => deeds.askAgain(message)}
        />
      ) : null}
    </View>
  );
}

interface ActionProps {
  label: string;
  isDanger?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

function Action({ label, isDanger, disabled, onPress }: ActionProps) {
  const styles = aiStylesFor(useAppTheme().theme);
  return (
    <Tappable
      disabled={disabled}
      onPress={onPress}
      style={[styles.action, disabled && styles.resting]}
    >
      <Text style={[styles.actionText, isDanger && styles.actionDanger]}>{label}</Text>
    </Tappable>
  );
}
