import { readClipboard } from './clipboard';

/** A browser asks before anybody may look, unless the user has said yes before. */
export async function glanceAtClipboard(): Promise<string> {
  const name = 'clipboard-read' as PermissionName;
  const permission = await navigator.permissions.query({ name }).catch(() => undefined);
  if (permission?.state !== 'granted') return '';
  // The sign-in page's frame may still have the keyboard, and only a page in use may read.
  window.focus();
  return readClipboard();
}
