import { createStore } from '@/foundation/flow/store';
import {
  completeThemedAlert,
  dismissThemedAlert,
  enqueueThemedAlert,
  type ThemedAlert,
  type ThemedAlertRequest,
} from './alertQueue';
import { runAfterInteractions } from '@/foundation/ui/page/runAfterInteractions';

/** Where alerts arrive, wait, show and leave. `confirm` labels the button of an alert without any. */
export function createAlertDesk(confirm: () => string) {
  const state = createStore<{ current: ThemedAlert | null; queue: readonly ThemedAlert[] }>({
    current: null,
    queue: [],
  });

  function close(alert: ThemedAlert, action: (() => void) | undefined) {
    // A second tap on an alert that has already gone must not close the next one.
    if (state.get().current !== alert) return;
    const { current, queue } = dismissThemedAlert(alert, state.get().queue);
    state.set({ current, queue });
    // Only once the alert has left the screen may its action show the next one.
    runAfterInteractions(() => setTimeout(() => void runSafely(action), 0));
  }

  return {
    state,
    show(request: ThemedAlertRequest) {
      const shown = state.get();
      const next = enqueueThemedAlert(
        shown.current,
        shown.queue,
        completeThemedAlert(request, confirm()),
      );
      if (next.changed) state.set({ current: next.current, queue: next.queue });
    },
    close,
    /** A tap outside or the back action, which counts as the answer "cancel". */
    leave(alert: ThemedAlert) {
      if (!alert.cancelable) return;
      close(alert, alert.buttons.find((button) => button.style === 'cancel')?.onPress);
    },
  };
}

/** An action of an alert may fail without harming the alerts behind it. */
export async function runSafely(action: (() => void) | undefined): Promise<void> {
  try {
    await action?.();
  } catch (error) {
    console.warn('[Alert] an action failed:', error);
  }
}
