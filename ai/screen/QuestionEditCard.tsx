import { useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';

interface EditCardProps {
  text: string;
  isBusy: boolean;
  onCancel: () => void;
  onUpdate: (text: string) => void;
}

/** The editor in place of a question that is being changed. */
export function QuestionEditCard({ text: before, isBusy, onCancel, onUpdate }: EditCardProps) {
  const t = useTexts();
  const { v9, colors } = useAppTheme().theme;
  const [text, setText] = useState(before);
  const isEmpty = text.trim() === '';
  const onBrand = { color: colors.textOnSolidPrimary };
  return (
    <View style={[styles.card, { backgroundColor: v9.brand }]}>
      <View style={styles.field}>
        <Text aria-hidden style={[styles.text, styles.copy]}>{`${text}\u200b`}</Text>
        <TextInput
          multiline
          autoFocus
          editable={!isBusy}
          aria-label={t('aiAssistant.edit')}
          value={text}
          onChangeText={setText}
          style={[styles.text, styles.input, onBrand]}
        />
      </View>
      <View style={styles.buttons}>
        <Tappable disabled={isBusy} onPress={onCancel} style={styles.button}>
          <Text style={[styles.label, onBrand]}>{t('aiAssistant.editCancel')}</Text>
        </Tappable>
        <Tappable
          disabled={isBusy || isEmpty}
          onPress={() => onUpdate(text)}
          style={[
            styles.button,
            { backgroundColor: colors.textOnSolidPrimary },
            (isBusy || isEmpty) && styles.dim,
          ]}
        >
          <Text style={[styles.label, { color: v9.brand }]}>{t('aiAssistant.editSubmit')}</Text>
        </Tappable>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { width: '100%', borderRadius: 14, borderBottomRightRadius: 4, padding: 12, gap: 8 },
  // An unseen copy of the text gives the field its height.
  field: { minHeight: 44, maxHeight: 140, overflow: 'hidden' },
  text: { ...typography.body, paddingVertical: 4 },
  copy: { opacity: 0, pointerEvents: 'none' },
  input: { ...StyleSheet.absoluteFill, textAlignVertical: 'top', outlineWidth: 0 },
  buttons: { flexDirection: 'row', justifyContent: 'flex-end', gap: 8 },
  button: { minHeight: 36, borderRadius: 18, paddingHorizontal: 16, justifyContent: 'center' },
  label: { ...typography.base, fontWeight: '600' },
  dim: { opacity: 0.5 },
});
