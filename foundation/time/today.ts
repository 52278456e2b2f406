import { createStore } from '@/foundation/flow/store';
import { onForeground } from '@/platform/device/appState';

const midnight = (daysLater = 0) => {
  const now = new Date();
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + daysLater).getTime();
};

/** When the present day began, for whatever is said of yesterday and today. */
export const today = createStore(midnight());

/** Keeps `today` true past midnight, also when the phone slept through it. */
export function followToday(): () => void {
  let timer: ReturnType<typeof setTimeout>;
  const look = () => {
    clearTimeout(timer);
    today.set(midnight());
    timer = setTimeout(look, midnight(1) - Date.now());
  };
  look();
  const stopListening = onForeground(look);
  return () => {
    clearTimeout(timer);
    stopListening();
  };
}
