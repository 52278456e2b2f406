import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { Button } from '@/foundation/ui/Button';
import { TYPES } from '@/platform/im/constants';
import type { ChatMessage } from '@/platform/im/models/messageModels';
import { extractPenaltyAppealViolationId } from './moderationNotice';

/** Below a notice of a penalty that can be appealed; nothing below any other message. */
export function AppealButton({ message }: { message: ChatMessage }) {
  const t = useTexts();
  const text = message.type === TYPES.MSG_TEXT ? message.payload.text : undefined;
  const violationId = extractPenaltyAppealViolationId({ from: message.from, text, message });
  if (!violationId) return null;
  return (
    <View style={styles.row}>
      <Button
        kind="tonal"
        label={t('appeal.action.appeal')}
        onPress={() => navigationRef.navigate('AppealSubmit', { violationId })}
      />
    </View>
  );
}

const styles = StyleSheet.create({ row: { marginVertical: 8, alignItems: 'flex-start' } });
