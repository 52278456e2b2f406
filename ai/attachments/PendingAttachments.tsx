import { Image } from 'expo-image';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors, typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { AttachmentBadge } from './AttachmentBadge';
import { aiChatAttachmentTitle } from './attachmentRules';
import { isAiChatImage } from './documentAnalysisHint';
import type { AiChatPendingAttachment } from './createPendingAttachments';

interface PendingAttachmentsProps {
  files: readonly AiChatPendingAttachment[];
  onRemove: (localId: number) => void;
}

/** The files that will be sent with the next question. */
export function PendingAttachments({ files, onRemove }: PendingAttachmentsProps) {
  if (files.length === 0) return null;
  return (
    <View style={styles.row}>
      {files.map((file) => (
        <PendingFile key={file.localId} file={file} onRemove={() => onRemove(file.localId)} />
      ))}
    </View>
  );
}

function PendingFile({ file, onRemove }: { file: AiChatPendingAttachment; onRemove: () => void }) {
  const t = useTexts();
  const { v9, colors } = useAppTheme().theme;
  const isUploading = !file.uploaded;
  const name = aiChatAttachmentTitle(file.name);
  const isImage = isAiChatImage(file);
  const wait = isUploading && <ActivityIndicator size="small" color={v9.brandDeep} />;
  return (
    <View
      aria-busy={isUploading}
      style={[isImage ? styles.picture : styles.chip, { backgroundColor: v9.bgCard }]}
    >
      {isImage ? (
        <>
          <Image
            alt={name}
            source={file.url}
            contentFit="cover"
            style={[StyleSheet.absoluteFill, isUploading && styles.dim]}
          />
          {wait}
        </>
      ) : (
        <>
          <View style={styles.texts}>
            <Text numberOfLines={1} style={[styles.name, { color: v9.textTitle }]}>
              {name}
            </Text>
            <AttachmentBadge file={file} />
          </View>
          {wait}
        </>
      )}
      <Tappable
        aria-label={t('aiAssistant.attachRemove', { name })}
        onPress={onRemove}
        style={isImage ? styles.corner : styles.end}
      >
        <View style={[styles.cross, isImage && styles.onPicture]}>
          <Icon name="close" size={14} color={isImage ? colors.textOnSolidPrimary : v9.textSub} />
        </View>
      </Tappable>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingHorizontal: 16, paddingTop: 8 },
  picture: {
    width: 72,
    height: 72,
    borderRadius: 12,
    overflow: 'hidden',
    alignItems: 'center',
    justifyContent: 'center',
  },
  dim: { opacity: 0.55 },
  chip: {
    maxWidth: 200,
    minHeight: 56,
    borderRadius: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingLeft: 12,
  },
  texts: { flexShrink: 1, gap: 4 },
  name: { ...typography.base },
  corner: { position: 'absolute', top: 0, right: 0, padding: 4 },
  end: { width: 40, height: 44, alignItems: 'center', justifyContent: 'center' },
  cross: {
    width: 20,
    height: 20,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
  },
  onPicture: { backgroundColor: fixedColors.deepVeil },
});
