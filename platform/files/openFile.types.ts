/**
 * Hands a file of this device to another app; fails when none takes this type, and says when the file is gone. A
 * browser has no other apps: there the file lands in the user's downloads.
 */
export type OpenFile = (
  uri: string,
  file: { name: string; type: string },
) => Promise<'opened' | 'saved' | 'missing'>;
