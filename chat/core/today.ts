import { createStore } from '@/foundation/flow/store';
import { onForeground } from '@/platform/device/appState';

const startOfDay = (now = new Date()) =>
  new Date(now.getFullYear(), now.getMonth(), now.getDate()).getTime();

/** When the present day began, in ms: what says "today" is drawn again after midnight. */
export const today = createStore(startOfDay());

let timer: ReturnType<typeof setTimeout> | undefined;
function updateToday() {
  clearTimeout(timer);
  const now = new Date();
  today.set(startOfDay(now));
  const midnight = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1).getTime();
  timer = setTimeout(updateToday, midnight - now.getTime() + 50);
}
updateToday();
// A phone in a pocket does not keep time.
onForeground(updateToday);
