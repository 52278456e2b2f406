import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { Text, View } from 'react-native';
import { formatChatMediaCacheSize } from '@/chat/media/mediaNames';
import { getChatMediaCacheSize } from '@/chat/media/pruneChatMediaCache';
import { clearChatMediaCacheForScope } from '@/chat/media/chatMediaCache';
import { AppError } from '@/foundation/errors/appError';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { Button } from '@/foundation/ui/Button';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { Page } from '@/foundation/ui/page/Page';
import { useAction } from '@/foundation/ui/useAction';

export function StorageSettingsScreen() {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const [bytes, setBytes] = useState<number>();

  useFocusEffect(
    useCallback(() => {
      let isShown = true;
      setBytes(undefined);
      const show = (size: number) => isShown && setBytes(size);
      getChatMediaCacheSize().then(show, () => show(0));
      return () => {
        isShown = false;
      };
    }, []),
  );

  const size = bytes === undefined ? '—' : formatChatMediaCacheSize(bytes);
  const clearCache = useAction(async () => {
    if (!(await clearChatMediaCacheForScope())) throw new AppError('notCleared');
    setBytes(await getChatMediaCacheSize().catch(() => 0));
    showToast({ type: 'success', text1: t('settings.storage.clearSuccess') });
  }, 'settings.storage.clearFailed');
  const confirmClearCache = () =>
    showThemedAlert({
      title: t('settings.storage.clearTitle'),
      message: t('settings.storage.clearConfirm', { size }),
      buttons: [
        { text: t('common.cancel'), style: 'cancel' },
        {
          text: t('settings.storage.clearAction'),
          style: 'destructive',
          onPress: () => void clearCache.run(),
        },
      ],
    });
  return (
    <Page title={t('settings.storage.title')}>
      <View style={[common.card, common.sectionGap]}>
        <Text style={common.rowTitleMedium}>
          {bytes === undefined
            ? t('settings.storage.calculating')
            : t('settings.storage.cacheSize', { size })}
        </Text>
        <Text style={common.subText}>{t('settings.storage.clearConfirm', { size })}</Text>
        <Button
          kind="tonal"
          label={t('settings.storage.clearAction')}
          disabled={bytes === undefined}
          loading={clearCache.isRunning}
          onPress={confirmClearCache}
        />
      </View>
    </Page>
  );
}
