import { useIsFocused } from '@react-navigation/native';
import { useState } from 'react';
import { useTexts } from '@/foundation/i18n/texts';
import { ThemedConfirmDialog } from '@/foundation/ui/layers/ConfirmDialog';
import { useAction } from '@/foundation/ui/useAction';

interface OwnLiveProps {
  /** The user's own live that still runs, though no screen on this device shows it. */
  live: { id: string; title: string } | undefined;
  onGoOn(): void;
  /** Ends the live for everybody. */
  end(): Promise<unknown>;
}

/** Asks a host whose app was closed during a live whether to go on or to end it, as viewers are waiting. */
export function OwnLiveDialog({ live, onGoOn, end }: OwnLiveProps) {
  const t = useTexts();
  const isSeen = useIsFocused();
  const [putAside, setPutAside] = useState<string>();
  const ending = useAction(end, 'live.ended.failed');
  return (
    <ThemedConfirmDialog
      visible={isSeen && live !== undefined && live.id !== putAside}
      title={live?.title}
      message={t('live.lobby.stillLive')}
      cancelText={t('live.lobby.endOwn')}
      confirmText={t('live.lobby.goOn')}
      loading={ending.isRunning}
      onCancel={() => void ending.run()}
      // Dismissing the question doesn't end the live: it stays in the list.
      onDismiss={() => setPutAside(live?.id)}
      onConfirm={onGoOn}
    />
  );
}
