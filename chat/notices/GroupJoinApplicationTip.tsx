import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { useGroupApplications } from './groupApplications';

/** Below the newest message, for the group's admins: people are waiting to join. */
export function GroupJoinApplicationTip({ groupID }: { groupID: string }) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const navigation = useNavigation();
  const isAnybodyWaiting = useGroupApplications(groupID).length > 0;
  if (!isAnybodyWaiting) return null;
  return (
    <Tappable
      onPress={() => navigation.navigate('GroupApplication', { groupID })}
      style={styles.tip}
    >
      <Text style={[styles.text, { color: v9.textSub }]}>
        {t('groupApplication.pendingTipPrefix')}
        <Text style={{ color: v9.brandDeep }}>{t('groupApplication.pendingTipAction')}</Text>
      </Text>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  tip: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 16 },
  text: { ...typography.small, textAlign: 'center' },
});
