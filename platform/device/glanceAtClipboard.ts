/** What lies on the clipboard, where looking at it asks the user nothing; else nothing. */
export { readClipboard as glanceAtClipboard } from './clipboard';
