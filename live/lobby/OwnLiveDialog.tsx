import { useIsFocused } from '@react-navigation/native';
import { useState } from 'react';
import { useTexts } from '@/foundation/i18n/texts';
import { ThemedConfirmDialog } from '@/foundation/ui/layers/ConfirmDialog';
import { useAction } from '@/foundation/ui/useAction';

interface OwnLiveProps {
  /** The one that still runs, though nothing here shows it. */
  live: { id: string; title: string } | undefined;
  onGoOn(): void;
  /** For everybody. */
  end(): Promise<unknown>;
}

/** Viewers wait for a host whose app was closed: that one decides whether they wait for something. */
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
      // A tap beside it ends nothing: the live stays in the list.
      onDismiss={() => setPutAside(live?.id)}
      onConfirm={onGoOn}
    />
  );
}
