import { createContext, use, useEffect, useState, type PropsWithChildren } from 'react';
import { useStore } from '@/foundation/flow/store';
import { t } from '@/foundation/i18n/texts';
import { showSystemAlert } from '@/platform/device/systemAlert';
import { createAlertDesk, runSafely } from './alertDesk';
import type { ThemedAlertRequest } from './alertQueue';
import { AppModal } from './AppModal';
import { ThemedAlertCard } from './ThemedAlertCard';

type ShowAlert = (request: ThemedAlertRequest) => void;

let emitter: ShowAlert | null = null;

export function registerThemedAlertEmitter(receiver: ShowAlert | null): void {
  emitter = receiver;
}

/** Shows a message that waits for an answer, from any code, with or without a screen. */
export function showThemedAlert(request: ThemedAlertRequest): void {
  if (emitter) return emitter(request);
  // The system's own dialog can't be corrected once it is open.
  if (request.replaces) return;
  showSystemAlert(request.title ?? '', request.message ?? '', request.buttons);
}

const AlertContext = createContext<ShowAlert | null>(null);

export function useThemedAlert(): ShowAlert {
  const show = use(AlertContext);
  if (!show) throw new Error('useThemedAlert must be used within ThemedAlertHost');
  return show;
}

/** Shows the alerts of the whole app, one at a time. Mounted once, around the screens. */
export function ThemedAlertHost({ children }: PropsWithChildren) {
  const [desk] = useState(() => createAlertDesk(() => t('common.confirm')));
  const current = useStore(desk.state, (state) => state.current);
  // The card stays in place while the layer fades out.
  const [drawn, setDrawn] = useState(current);
  if (current && current !== drawn) setDrawn(current);

  useEffect(() => {
    registerThemedAlertEmitter(desk.show);
    return () => registerThemedAlertEmitter(null);
  }, [desk]);

  return (
    <AlertContext value={desk.show}>
      {children}
      <AppModal visible={current !== null} onRequestClose={() => drawn && desk.leave(drawn)}>
        {drawn && (
          <ThemedAlertCard
            alert={drawn}
            onLeave={() => desk.leave(drawn)}
            onPress={(button) => desk.close(drawn, button.onPress)}
            onDetailAction={() => void runSafely(drawn.detailAction?.onPress)}
          />
        )}
      </AppModal>
    </AlertContext>
  );
}
