/** The text on the clipboard, where reading it doesn't ask the user; else an empty text. */
export { readClipboard as glanceAtClipboard } from './clipboard';
