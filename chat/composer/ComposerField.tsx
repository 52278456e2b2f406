import { useEffect, useEffectEvent, useRef } from 'react';
import { Platform, StyleSheet, Text, TextInput, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { useTypeToFocus } from '@/platform/device/typeToFocus';
import { mediaColors } from '@/chat/media/mediaColors';

interface ComposerFieldProps {
  text: string;
  /** The label of the field; "message" when left out. */
  label?: string;
  onChange(text: string): void;
  onSend(): void;
  onFocus?(): void;
  onBlur?(): void;
  wantsFocus?: boolean;
  /** On a phone, Return begins a new line, and only the button beside the field sends. */
  hasNewLines?: boolean;
  /** White in both themes. */
  isOnPicture?: boolean;
}

/** The field grows with its text: an unseen copy of the text gives it its height. */
export function ComposerField(props: ComposerFieldProps) {
  const { text, onChange, onSend, onFocus, onBlur, wantsFocus, isOnPicture } = props;
  const sendsByReturn = Platform.OS === 'web' || !props.hasNewLines;
  const t = useTexts();
  const label = props.label ?? t('Chat.INPUT_PLACEHOLDER');
  const { v9 } = useAppTheme().theme;
  const input = useRef<TextInput>(null);
  useTypeToFocus(input);
  const takeFocus = useEffectEvent(() => {
    input.current?.focus();
    // A field that already has the focus sends no event for it.
    onFocus?.();
  });
  useEffect(() => {
    if (!wantsFocus) return undefined;
    // A menu that still closes would take the focus back.
    const timer = setTimeout(() => takeFocus(), FOCUS_AFTER_MS);
    return () => clearTimeout(timer);
  }, [wantsFocus]);

  return (
    <View style={styles.field}>
      <Text aria-hidden style={[styles.text, styles.copy]}>
        {/* An empty last line counts too. */}
        {`${text}\u200b`}
      </Text>
      <TextInput
        ref={input}
        multiline
        numberOfLines={1}
        value={text}
        onChangeText={onChange}
        onFocus={onFocus}
        onBlur={onBlur}
        aria-label={label}
        placeholder={label}
        placeholderTextColor={isOnPicture ? mediaColors.hint : v9.textSub}
        enterKeyHint={sendsByReturn ? 'send' : 'enter'}
        submitBehavior={sendsByReturn ? 'blurAndSubmit' : 'newline'}
        onSubmitEditing={Platform.OS === 'web' ? undefined : onSend}
        // With a hardware keyboard Enter sends and Shift+Enter begins a new line.
        onKeyPress={(event) => {
          const { key, shiftKey, isComposing } = event.nativeEvent as {
            key: string;
            shiftKey?: boolean;
            isComposing?: boolean;
          };
          if (Platform.OS !== 'web' || key !== 'Enter' || shiftKey || isComposing) return;
          event.preventDefault();
          onSend();
        }}
        style={[
          styles.text,
          styles.input,
          { color: isOnPicture ? mediaColors.text : v9.textTitle },
        ]}
      />
    </View>
  );
}

const FOCUS_AFTER_MS = 150;

const styles = StyleSheet.create({
  field: { minHeight: 40, maxHeight: 160, overflow: 'hidden' },
  text: {
    ...typography.body,
    paddingHorizontal: 14,
    paddingVertical: 9,
    includeFontPadding: false,
  },
  copy: { opacity: 0, pointerEvents: 'none' },
  input: { ...StyleSheet.absoluteFill, textAlignVertical: 'top', outlineWidth: 0 },
});
