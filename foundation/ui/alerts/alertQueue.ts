export interface ThemedAlertButton {
  text: string;
  /** Runs after the alert has closed. */
  onPress?: () => void;
  style?: 'default' | 'cancel' | 'destructive';
}

export interface ThemedAlertRequest {
  title?: string;
  message?: string;
  /** A short value in a frame of its own, such as an address to write to. */
  detail?: string;
  detailLabel?: string;
  detailPosition?: 'belowActions';
  /** Stands under the detail and leaves the alert open. */
  detailAction?: { text: string; onPress: () => void };
  /** Without any, one button that only closes. */
  buttons?: ThemedAlertButton[];
  /** Runs when the user signs out before answering. */
  onUnanswered?: () => void;
  /** Whether a tap outside and the back action close it; they do unless this is false. */
  cancelable?: boolean;
  /** For messages that repeat what the user can see anyway: the alert closes by itself. */
  closesAfterMs?: number;
  /** Once this has settled, the alert is out of date: it closes by itself, or never shows. */
  until?: Promise<unknown>;
  /** Covers the page behind it, as of an account that was signed out from elsewhere. */
  hidesPage?: boolean;
  contentAlign?: 'center';
  /** Compact forms for one message with one button. */
  layout?: 'inline' | 'stacked';
  /** Takes the place of the alert on screen instead of waiting behind it. */
  replaceCurrent?: boolean;
  /** An earlier request that this one corrects, on screen or waiting. Once that has gone, nothing shows. */
  replaces?: ThemedAlertRequest;
}

/** A request with its defaults filled in. */
export interface ThemedAlert extends ThemedAlertRequest {
  message: string;
  buttons: ThemedAlertButton[];
  cancelable: boolean;
}

export interface AlertQueue {
  current: ThemedAlert | null;
  queue: readonly ThemedAlert[];
  changed: boolean;
}

/** `confirm` labels the one button of a request without any. */
export function completeThemedAlert(request: ThemedAlertRequest, confirm: string): ThemedAlert {
  return {
    ...request,
    message: request.message ?? '',
    buttons: request.buttons?.length ? request.buttons : [{ text: confirm }],
    cancelable: request.cancelable !== false,
    replaces: request.replaces && completeThemedAlert(request.replaces, confirm),
  };
}

function signature(alert: ThemedAlertRequest): string {
  const { title = '', message = '', detail = '', buttons = [] } = alert;
  const labels = buttons.map(({ text, style = '' }) => `${text}:${style}`).join('|');
  return [title, message, detail, labels].join('\0');
}

/** Two alerts are the same when they read the same, whatever their buttons do. */
function isSameThemedAlert(a: ThemedAlertRequest, b: ThemedAlertRequest): boolean {
  return signature(a) === signature(b);
}

export function enqueueThemedAlert(
  current: ThemedAlert | null,
  queue: readonly ThemedAlert[],
  request: ThemedAlert,
): AlertQueue {
  const { replaces } = request;
  if (replaces) {
    const correct = (alert: ThemedAlert) => (isSameThemedAlert(alert, replaces) ? request : alert);
    const shown = current && correct(current);
    const waiting = queue.map(correct);
    const changed = shown === request || waiting.includes(request);
    return changed ? { current: shown, queue: waiting, changed } : { current, queue, changed };
  }
  if (!current || request.replaceCurrent) return { current: request, queue, changed: true };
  const isKnown = [current, ...queue].some((waiting) => isSameThemedAlert(waiting, request));
  if (isKnown) return { current, queue, changed: false };
  return { current, queue: [...queue, request], changed: true };
}

/** The next alert that says something new follows the dismissed one. */
export function dismissThemedAlert(
  dismissed: ThemedAlert,
  queue: readonly ThemedAlert[],
): AlertQueue {
  const next = queue.findIndex((waiting) => !isSameThemedAlert(waiting, dismissed));
  if (next < 0) return { current: null, queue: [], changed: true };
  return { current: queue[next] ?? null, queue: queue.slice(next + 1), changed: true };
}
