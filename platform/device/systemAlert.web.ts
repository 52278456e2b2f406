import type { AlertButton } from 'react-native';

/** The browser's own dialog, which knows only "OK" and "Cancel". */
export function showSystemAlert(title: string, message: string, buttons: AlertButton[] = []): void {
  const text = [title, message].filter(Boolean).join('\n\n');
  const cancel = buttons.find((button) => button.style === 'cancel');
  const main = buttons.find((button) => button !== cancel);
  if (buttons.length < 2) {
    window.alert(text);
    buttons[0]?.onPress?.();
  } else {
    (window.confirm(text) ? main : cancel)?.onPress?.();
  }
}
