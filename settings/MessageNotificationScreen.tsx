import { useQuery } from '@tanstack/react-query';
import { StyleSheet, Text, View } from 'react-native';
import {
  notificationChoice,
  type MessageNotificationMode,
  USUAL_CHOICE,
} from '@/chat/session/notificationMode';
import { useStore } from '@/foundation/flow/store';
import { t as say, useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { Button } from '@/foundation/ui/Button';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { SwitchRow } from '@/foundation/ui/SwitchRow';
import { getPushService } from '@/platform/push/push';
import { chooseNotifications, wantedNotifications } from './receiveOption';

const CHOICES = [
  ['receive_and_notify', 'messageNotification.options.receiveAndNotify'],
  ['not_receive', 'messageNotification.options.notReceive'],
  ['receive_not_notify', 'messageNotification.options.receiveNoOfflinePush'],
] as const satisfies [MessageNotificationMode, ...unknown[]][];

export function MessageNotificationScreen() {
  const t = useTexts();
  const { theme } = useAppTheme();
  const chosen = useStore(notificationChoice) ?? USUAL_CHOICE;
  const wanted = useStore(wantedNotifications);
  // The switch changes at once, and back if the service refuses.
  const { isOn } = wanted ?? chosen;
  const permission = useNotificationPermission();
  /** The choice counts for the account: a refusal on this device changes nothing on the others. */
  const turn = async (next: boolean) => {
    if (next && !permission.isGranted && !(await permission.request())) return;
    await chooseNotifications({ isOn: next });
  };
  return (
    <Page title={t('messageNotification.title')}>
      {!permission.isGranted && <PermissionCard onRequest={permission.request} />}
      <ListGroup>
        <SwitchRow
          title={t('messageNotification.switch')}
          value={isOn && permission.isGranted}
          onChange={(next) => void turn(next)}
        />
      </ListGroup>
      <ListGroup role="radiogroup" style={!isOn && styles.resting}>
        {CHOICES.map(([mode, label]) => (
          <ListRow
            key={mode}
            title={t(label)}
            disabled={!isOn}
            isChosen={mode === chosen.mode}
            isWaiting={wanted?.mode === mode && wanted.isOn === chosen.isOn}
            onPress={() => void chooseNotifications({ mode })}
          />
        ))}
      </ListGroup>
      <Text style={commonStylesFor(theme).cardHint}>
        {t(
          chosen.mode === 'not_receive' && !chosen.isOnlyHere
            ? 'messageNotification.waitingHint'
            : 'messageNotification.hint',
        )}
      </Text>
    </Page>
  );
}

/** Whether the system lets the app notify its user. */
function useNotificationPermission() {
  const { data: isGranted = true, refetch } = useQuery({
    queryKey: ['device', 'notifications'],
    queryFn: async () => (await getPushService()?.hasPermission()) ?? true,
    staleTime: 0,
  });
  const request = async () => {
    const answer = await getPushService()?.askPermission();
    if (answer === 'denied') {
      showThemedAlert({ message: say('messageNotification.permissionDenied') });
    }
    await refetch();
    return answer !== 'denied';
  };
  return { isGranted, request };
}

/** Shown as long as the system blocks the app's notifications. */
function PermissionCard({ onRequest }: { onRequest(): Promise<unknown> }) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <View style={[common.card, styles.card]}>
      <Text style={common.rowTitle}>{t('messageNotification.permissionPrompt')}</Text>
      <Button
        block
        label={t('messageNotification.permissionTurnOn')}
        onPress={() => void onRequest()}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  resting: { opacity: 0.5 },
  card: { gap: 12 },
});
