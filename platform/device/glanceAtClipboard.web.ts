import { readClipboard } from './clipboard';

/** A browser asks before anybody may look, unless the user has said yes before. */
export async function glanceAtClipboard(): Promise<string> {
  const name = 'clipboard-read' as PermissionName;
  const permission = await navigator.permissions.query({ name }).catch(() => undefined);
  return permission?.state === 'granted' ? readClipboard() : '';
}
