import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { withIMAction } from '@/foundation/chat/chatService';
import {
  messageNotificationMode,
  saveMessageNotificationMode,
  type MessageNotificationMode,
} from '@/chat/session/notificationMode';
import { errorText } from '@/foundation/errors/errorText';
import { useStore } from '@/foundation/flow/store';
import { t as say, useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { TYPES } from '@/platform/im/constants';
import { getPushService } from '@/platform/push/push';

/** What the chat service can be told; nobody wants to receive nothing at all and learn of it too late. */
const CHOICES = [
  [
    'receive_and_notify',
    TYPES.V2TIM_RECEIVE_MESSAGE,
    'messageNotification.options.receiveAndNotify',
  ],
  [
    'receive_not_notify',
    TYPES.V2TIM_RECEIVE_NOT_NOTIFY_MESSAGE,
    'messageNotification.options.receiveNoOfflinePush',
  ],
] as const satisfies [MessageNotificationMode, ...unknown[]][];

async function choose([mode, option]: (typeof CHOICES)[number]): Promise<void> {
  try {
    await withIMAction({
      actionName: 'apply-message-notification-mode',
      run: (chat) => chat.setAllReceiveMessageOpt(option),
    });
    await saveMessageNotificationMode(mode);
  } catch (error) {
    showThemedAlert({ message: errorText(error, 'messageNotification.saveFailed') });
  }
}

export function MessageNotificationScreen() {
  const t = useTexts();
  const { theme } = useAppTheme();
  const chosen = useStore(messageNotificationMode) ?? 'receive_and_notify';
  const [saving, setSaving] = useState<MessageNotificationMode | null>(null);
  const pick = async (choice: (typeof CHOICES)[number]) => {
    if (saving || choice[0] === chosen) return;
    setSaving(choice[0]);
    await choose(choice);
    setSaving(null);
  };
  return (
    <Page title={t('messageNotification.title')}>
      <PermissionCard />
      <ListGroup>
        {CHOICES.map((choice) => {
          const [mode, , label] = choice;
          return (
            <ListRow
              key={mode}
              title={t(label)}
              right={
                <View style={styles.mark}>
                  {mode === saving ? (
                    <ActivityIndicator size="small" />
                  ) : (
                    mode === chosen && (
                      <Icon name="checkmark" size={20} color={theme.v9.brandDeep} />
                    )
                  )}
                </View>
              }
              onPress={() => void pick(choice)}
            />
          );
        })}
      </ListGroup>
      <Text style={commonStylesFor(theme).cardHint}>{t('messageNotification.hint')}</Text>
    </Page>
  );
}

/** As long as the system shows none of our notifications. */
function PermissionCard() {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const { data: isAllowed = true, refetch } = useQuery({
    queryKey: ['device', 'notifications'],
    queryFn: async () => (await getPushService()?.hasPermission()) ?? true,
    staleTime: 0,
  });
  if (isAllowed) return null;
  const ask = async () => {
    const answer = await getPushService()?.askPermission();
    if (answer === 'denied') {
      showThemedAlert({ message: say('messageNotification.permissionDenied') });
    }
    await refetch();
  };
  return (
    <View style={[common.card, styles.card]}>
      <Text style={common.rowTitle}>{t('messageNotification.permissionPrompt')}</Text>
      <Button block label={t('messageNotification.permissionTurnOn')} onPress={() => void ask()} />
    </View>
  );
}

const styles = StyleSheet.create({
  mark: { width: 20 },
  card: { gap: 12 },
});
