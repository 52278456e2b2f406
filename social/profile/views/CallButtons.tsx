import { StyleSheet, View } from 'react-native';
import { startCall } from '@/calls/starting/startCall';
import { useTexts } from '@/foundation/i18n/texts';
import { Button } from '@/foundation/ui/Button';
import type { PersonProfile } from '@/social/profile/personProfile';

/** By voice, or with pictures. */
export function CallButtons({ person: { userID, name } }: { person: PersonProfile }) {
  const t = useTexts();
  return (
    <View style={styles.row}>
      <Button
        kind="tonal"
        icon="call-outline"
        label={t('userProfile.voiceCall')}
        onPress={() => startCall(userID, name, 'audio')}
        style={styles.half}
      />
      <Button
        kind="tonal"
        icon="videocam-outline"
        label={t('userProfile.videoCall')}
        onPress={() => startCall(userID, name, 'video')}
        style={styles.half}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12 },
  half: { flex: 1 },
});
