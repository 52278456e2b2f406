import { useState } from 'react';
import { KeyboardAvoidingView, StyleSheet, Text, TextInput, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { AppModal } from './AppModal';
import { Button } from './Button';
import { DialogBackdrop } from './DialogBackdrop';

interface TextPromptProps {
  visible: boolean;
  title: string;
  initialText?: string;
  maxLength?: number;
  multiline?: boolean;
  /** An empty text can be saved too, and clears what was there. */
  canBeEmpty?: boolean;
  /** Closes when the returned promise gives true. */
  onSave: (text: string) => Promise<boolean>;
  onClose: () => void;
}

/** Asks for one text. */
export function TextPrompt({ visible, ...props }: TextPromptProps) {
  return (
    <AppModal visible={visible} onRequestClose={props.onClose}>
      <KeyboardAvoidingView behavior="padding" pointerEvents="box-none" style={styles.place}>
        <PromptCard {...props} />
      </KeyboardAvoidingView>
      <DialogBackdrop onPress={props.onClose} />
    </AppModal>
  );
}

function PromptCard(props: Omit<TextPromptProps, 'visible'>) {
  const { title, initialText = '', maxLength, multiline, canBeEmpty, onSave, onClose } = props;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const [text, setText] = useState(initialText);
  const [isSaving, setSaving] = useState(false);
  const save = async () => {
    setSaving(true);
    if (await onSave(text.trim())) onClose();
    else setSaving(false);
  };
  return (
    <View aria-modal style={[common.cardLg, styles.card]}>
      <Text role="heading" style={common.headerTitle}>
        {title}
      </Text>
      <TextInput
        autoFocus
        aria-label={title}
        maxLength={maxLength}
        multiline={multiline}
        value={text}
        onChangeText={setText}
        style={[common.inputField, multiline && styles.tall]}
      />
      <View style={styles.buttons}>
        <Button kind="outline" label={t('common.cancel')} onPress={onClose} style={styles.button} />
        <Button
          label={t('common.save')}
          disabled={!canBeEmpty && text.trim() === ''}
          loading={isSaving}
          onPress={() => void save()}
          style={styles.button}
        />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { flex: 1, justifyContent: 'center', padding: 24 },
  card: { gap: 14, padding: 20 },
  tall: { height: 140, paddingTop: 12, textAlignVertical: 'top' },
  buttons: { flexDirection: 'row', gap: 10 },
  button: { flex: 1 },
});
