import { AppState } from 'react-native';

export function isInForeground(): boolean {
  return AppState.currentState === 'active';
}

export const isInBackground = (): boolean => AppState.currentState === 'background';

/** Calls `listener` each time the app comes to the foreground. Returns a function that stops it. */
export function onForeground(listener: () => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => {
    if (state === 'active') listener();
  });
  return () => subscription.remove();
}

/** Calls `listener` with true when the app comes to the foreground, with false when it leaves. */
export function onForegroundChange(listener: (inForeground: boolean) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => listener(state === 'active'));
  return () => subscription.remove();
}

/** On Android another window, such as the system's own over ours, may have taken the touches. */
export function onWindowFocusChange(listener: (isFocused: boolean) => void): () => void {
  const subscriptions = [
    AppState.addEventListener('focus', () => listener(true)),
    AppState.addEventListener('blur', () => listener(false)),
  ];
  return () => subscriptions.forEach((subscription) => subscription.remove());
}
