import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { ChatPicture } from '@/chat/media/ChatPicture';
import { isServiceFile, type AiChatAttachment } from '@/foundation/api/assistant/files';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { AttachmentBadge } from './AttachmentBadge';
import { aiChatAttachmentTitle } from './attachmentRules';
import { isAiChatImage } from './documentAnalysisHint';
import { openAiChatAttachment, openAttachmentImages } from './openAiChatAttachment';

/** The files of a question that was sent. */
export function QuestionAttachments({ files }: { files: readonly AiChatAttachment[] }) {
  const ground = { backgroundColor: useAppTheme().theme.v9.bgCard };
  const isGrid = files.filter(isAiChatImage).length > 1;
  return (
    <View style={[styles.files, isGrid && styles.grid]}>
      {files.map((file, at) => {
        return isAiChatImage(file) ? (
          <Tappable
            key={at}
            aria-label={file.name}
            onPress={() => openAttachmentImages(file, files)}
            style={[ground, styles.file, isGrid ? styles.cell : styles.picture]}
          >
            <ChatPicture
              source={isServiceFile(file.url) ? file.url : ''}
              contentFit="cover"
              style={StyleSheet.absoluteFill}
            />
          </Tappable>
        ) : (
          <QuestionDocument key={at} file={file} isWide={isGrid} />
        );
      })}
    </View>
  );
}

/** Downloaded when it is tapped, which may take a while. */
function QuestionDocument({ file, isWide }: { file: AiChatAttachment; isWide: boolean }) {
  const { v9 } = useAppTheme().theme;
  const open = useAction(openAiChatAttachment, 'aiAssistant.attachmentOpenFailed');
  return (
    <Tappable
      aria-label={file.name}
      aria-busy={open.isRunning}
      onPress={() => void open.run(file)}
      style={[{ backgroundColor: v9.bgCard }, styles.file, styles.card, isWide && styles.whole]}
    >
      <Text numberOfLines={2} style={[styles.name, { color: v9.textTitle }]}>
        {aiChatAttachmentTitle(file.name)}
      </Text>
      <View style={styles.foot}>
        <AttachmentBadge file={file} />
        {open.isRunning && <ActivityIndicator size={16} color={v9.brandDeep} />}
      </View>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  files: { alignItems: 'flex-end', gap: 8 },
  grid: { width: '100%', flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end' },
  file: { borderRadius: 14, overflow: 'hidden' },
  picture: { width: 200, height: 200 },
  cell: { width: '30%', aspectRatio: 1 },
  card: { minWidth: 180, maxWidth: 260, padding: 12, gap: 6 },
  foot: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  whole: { width: '100%', maxWidth: '100%' },
  name: { ...typography.body, lineHeight: 20 },
});
