import { StyleSheet, Text, View } from 'react-native';
import { ChatPicture } from '@/chat/media/ChatPicture';
import { isServiceFile, type AiChatAttachment } from '@/foundation/api/assistant';
import { useAppTheme } from '@/foundation/theme/theme';
import { type } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { AttachmentBadge } from './AttachmentBadge';
import { aiChatAttachmentTitle } from './attachmentRules';
import { isAiChatImage } from './documentHint';
import { openAiChatAttachment } from './openAttachment';

/** The files of a question that was put. */
export function QuestionAttachments({ files }: { files: readonly AiChatAttachment[] }) {
  const { v9 } = useAppTheme().theme;
  const isGrid = files.filter(isAiChatImage).length > 1;
  return (
    <View style={[styles.files, isGrid && styles.grid]}>
      {files.map((file, at) => {
        const isImage = isAiChatImage(file);
        const box = isImage ? (isGrid ? styles.cell : styles.picture) : styles.card;
        return (
          <Tappable
            key={at}
            aria-label={file.name}
            onPress={() => void openAiChatAttachment(file, files)}
            style={[
              { backgroundColor: v9.bgCard },
              styles.file,
              box,
              isGrid && !isImage && styles.whole,
            ]}
          >
            {isImage ? (
              <ChatPicture
                source={isServiceFile(file.url) ? file.url : ''}
                contentFit="cover"
                style={StyleSheet.absoluteFill}
              />
            ) : (
              <>
                <Text numberOfLines={2} style={[styles.name, { color: v9.textTitle }]}>
                  {aiChatAttachmentTitle(file.name)}
                </Text>
                <AttachmentBadge file={file} />
              </>
            )}
          </Tappable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  files: { alignItems: 'flex-end', gap: 8 },
  grid: { width: '100%', flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'flex-end' },
  file: { borderRadius: 14, overflow: 'hidden' },
  picture: { width: 200, height: 200 },
  cell: { width: '30%', aspectRatio: 1 },
  card: { minWidth: 180, maxWidth: 260, padding: 12, gap: 6 },
  whole: { width: '100%', maxWidth: '100%' },
  name: { ...type.body, lineHeight: 20 },
});
