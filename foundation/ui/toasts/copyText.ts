import { writeClipboard } from '@/platform/device/clipboard';
import { showToast } from './toasts';

/** Stand for a value that is not there. */
const DASHES = ['—', '-'];

/** Copies a value and says so with `label`; false when there is nothing to copy. */
export function copyText(text: string | null | undefined, label: string): boolean {
  const value = text?.trim();
  if (!value || DASHES.includes(value)) return false;
  void writeClipboard(value).then(() => showToast({ type: 'success', text1: label }));
  return true;
}
