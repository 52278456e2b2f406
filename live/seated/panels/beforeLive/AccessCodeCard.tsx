/*
 * The code itself belongs to the caller: each edit goes out through onChange and comes back as the
 * code shown, so an edit that the caller drops isn't kept. The card keeps just one thing of its
 * own, whether the characters can be read.
 */
import { useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';

interface AccessCodeCardProps {
  code: string;
  onChange(code: string): void;
}

/**
 * The field stops taking input at this length. The lower limit isn't enforced here:
 * hasValidAccessCode in liveSettings asks for 4 characters after trimming.
 */
const LONGEST_CODE = 64;

/** The field for the access code of a private room. */
export function AccessCodeCard({ code, onChange }: AccessCodeCardProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  // The code starts out hidden. BeforeLiveContent removes the card for a public room, so switching
  // to public and back to private hides the characters again.
  const [isShown, setShown] = useState(false);
  return (
    <View style={[common.card, styles.card]}>
      <Text style={common.fieldLabel}>{t('seated.beforeLive.accessCode')}</Text>
      <View style={styles.row}>
        <TextInput
          aria-label={t('seated.beforeLive.accessCode')}
          autoCapitalize="none"
          autoComplete="off"
          autoCorrect={false}
          maxLength={LONGEST_CODE}
          placeholder={t('seated.beforeLive.accessCodePlaceholder')}
          placeholderTextColor={theme.v9.textSub}
          secureTextEntry={!isShown}
          value={code}
          onChangeText={onChange}
          style={[common.inputField, styles.input]}
        />
        <Tappable onPress={() => setShown(!isShown)} style={styles.show}>
          <Text {...SNUG_TEXT} style={common.linkText}>
            {t(isShown ? 'seated.beforeLive.hideAccessCode' : 'seated.beforeLive.showAccessCode')}
          </Text>
        </Tappable>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: 8 },
  row: { flexDirection: 'row', gap: 8 },
  input: { flex: 1, minWidth: 0 },
  show: { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' },
});
