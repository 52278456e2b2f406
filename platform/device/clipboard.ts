import * as Clipboard from 'expo-clipboard';

export async function writeClipboard(text: string): Promise<void> {
  await Clipboard.setStringAsync(text);
}

/** The text on the clipboard, empty when there is none or the user keeps it private. */
export async function readClipboard(): Promise<string> {
  return Clipboard.getStringAsync().catch(() => '');
}
