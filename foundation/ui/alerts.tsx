import { createContext, use, useEffect, useState, type PropsWithChildren } from 'react';
import { Alert } from 'react-native';
import { createStore, useStore } from '@/foundation/flow/store';
import {
  completeThemedAlert,
  dismissThemedAlert,
  enqueueThemedAlert,
  type ThemedAlert,
  type ThemedAlertRequest,
} from './alertQueue';
import { AppModal } from './AppModal';
import { runAfterInteractions } from './runAfterInteractions';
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
  Alert.alert(request.title ?? '', request.message ?? '', request.buttons);
}

/** An action of an alert may fail without harming the alerts behind it. */
async function runSafely(action: (() => void) | undefined) {
  try {
    await action?.();
  } catch (error) {
    console.warn('[Alert] an action failed:', error);
  }
}

/** Runs an action once its alert has left the screen, so that it can show the next one. */
function runAfterClosing(action: (() => void) | undefined) {
  runAfterInteractions(() => setTimeout(() => void runSafely(action), 0));
}

function createAlerts() {
  const state = createStore<{ current: ThemedAlert | null; queue: readonly ThemedAlert[] }>({
    current: null,
    queue: [],
  });

  function show(request: ThemedAlertRequest) {
    const { current, queue } = state.get();
    const next = enqueueThemedAlert(current, queue, completeThemedAlert(request, 'OK'));
    if (next.changed) state.set({ current: next.current, queue: next.queue });
  }

  function close(alert: ThemedAlert, action: (() => void) | undefined) {
    // A second tap on an alert that has already gone must not close the next one.
    if (state.get().current !== alert) return;
    const next = dismissThemedAlert(alert, state.get().queue);
    state.set({ current: next.current, queue: next.queue });
    runAfterClosing(action);
  }

  function leave(alert: ThemedAlert) {
    if (!alert.cancelable) return;
    close(alert, alert.buttons.find((button) => button.style === 'cancel')?.onPress);
  }

  return { state, show, close, leave };
}

const AlertContext = createContext<ShowAlert | null>(null);

export function useThemedAlert(): ShowAlert {
  const show = use(AlertContext);
  if (!show) throw new Error('useThemedAlert must be used within ThemedAlertHost');
  return show;
}

/** Shows the alerts of the whole app, one at a time. Mounted once, around or beside the screens. */
export function ThemedAlertHost({ children }: PropsWithChildren) {
  const [alerts] = useState(createAlerts);
  const current = useStore(alerts.state, (state) => state.current);
  // The card stays in place while the layer fades out.
  const [drawn, setDrawn] = useState(current);
  if (current && current !== drawn) setDrawn(current);

  useEffect(() => {
    registerThemedAlertEmitter(alerts.show);
    return () => registerThemedAlertEmitter(null);
  }, [alerts]);

  return (
    <AlertContext value={alerts.show}>
      {children}
      <AppModal visible={current !== null} onRequestClose={() => drawn && alerts.leave(drawn)}>
        {drawn && (
          <ThemedAlertCard
            alert={drawn}
            onLeave={() => alerts.leave(drawn)}
            onPress={(button) => alerts.close(drawn, button.onPress)}
            onDetailAction={() => void runSafely(drawn.detailAction?.onPress)}
          />
        )}
      </AppModal>
    </AlertContext>
  );
}
