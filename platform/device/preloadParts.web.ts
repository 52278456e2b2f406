/**
 * Fetches parts of the app one after another before they are used: without a network, or after an update, they can't
 * be had any more.
 */
export async function preloadParts(parts: readonly (() => Promise<unknown>)[]): Promise<void> {
  for (const fetch of parts) await fetch().catch(() => undefined);
}
