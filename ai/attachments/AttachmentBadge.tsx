import { StyleSheet, Text, View } from 'react-native';
import type { AiChatAttachment } from '@/foundation/api/assistant/files';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors, typography } from '@/foundation/theme/tokens';
import { aiChatAttachmentBadge } from './attachmentRules';

const COLOURS = { PDF: '#E53935', MD: '#1E88E5', TXT: '#757575', IMG: '#43A047', FILE: '#757575' };

/** A badge with the type of a file. */
export function AttachmentBadge({ file }: { file: AiChatAttachment }) {
  const { v9 } = useAppTheme().theme;
  const label = aiChatAttachmentBadge(file);
  return (
    <View style={styles.row}>
      <View style={[styles.tile, { backgroundColor: COLOURS[label] }]}>
        <Text allowFontScaling={false} aria-hidden style={styles.letters}>
          {label}
        </Text>
      </View>
      <Text style={[styles.label, { color: v9.textSub }]}>{label}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  tile: {
    minWidth: 24,
    height: 16,
    borderRadius: 4,
    paddingHorizontal: 3,
    justifyContent: 'center',
  },
  letters: {
    color: fixedColors.white,
    fontSize: 9,
    lineHeight: 12,
    fontWeight: '700',
    textAlign: 'center',
  },
  label: { ...typography.caption },
});
