import type { ThemedAlert, ThemedAlertButton } from './alertQueue';

export type ButtonLook = 'primary' | 'secondary' | 'neutral' | 'ghost' | 'destructive';

export interface PlacedButton {
  button: ThemedAlertButton;
  look: ButtonLook;
}

/** The compact forms hold one message and one button; anything more takes the standard form. */
export function alertForm(alert: ThemedAlert): 'inline' | 'stacked' | 'standard' {
  const fits = alert.buttons.length === 1 && !alert.title && alert.message.trim() !== '';
  return fits && alert.layout ? alert.layout : 'standard';
}

/** Buttons in the order they are drawn: one or two in a row, more in a column. */
export function placeAlertButtons(buttons: readonly ThemedAlertButton[]): PlacedButton[] {
  if (buttons.length >= 3) return placeColumn(buttons);
  const cancel = buttons.find((button) => button.style === 'cancel');
  const ordered =
    cancel && buttons.length === 2
      ? [cancel, ...buttons.filter((button) => button !== cancel)]
      : buttons;
  return ordered.map((button, index) => {
    const isLast = index === ordered.length - 1;
    const plain = isLast ? 'primary' : 'neutral';
    return { button, look: button.style === 'destructive' ? 'destructive' : plain };
  });
}

function placeColumn(buttons: readonly ThemedAlertButton[]): PlacedButton[] {
  const main =
    buttons.find((button) => button.style === 'default') ?? buttons.find((button) => !button.style);
  return buttons.map((button) => {
    if (button.style === 'destructive') return { button, look: 'destructive' };
    if (button.style === 'cancel') return { button, look: 'ghost' };
    const isPrimary = button.style === 'default' || button === main;
    return { button, look: isPrimary ? 'primary' : 'secondary' };
  });
}

/** The card keeps its distance to a narrow window's edges and its calm width in a wide one. */
export function alertCardWidth(windowWidth: number): number {
  return Math.min(Math.max(windowWidth - 40, 280), 360);
}

export function alertMessageHeight(windowHeight: number): number {
  return Math.min(0.42 * windowHeight, 280);
}
