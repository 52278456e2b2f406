const MEDIA = new Set(['url', 'remoteAudioUrl', 'videoUrl', 'snapshotUrl', 'fileUrl', 'avatar']);

/**
 * Whether a picture or file lies with this service. A foreign host would learn who looks at it, and when.
 * The port may be that of an earlier day.
 */
export function isOwnAddress(address: string): boolean {
  if (address === '') return true;
  if (!URL.canParse(address)) return false;
  const url = new URL(address);
  return /^https?:$/.test(url.protocol) && /^(localhost|127\.0\.0\.1)$/.test(url.hostname);
}

/** The same for everything that a record holds, however deep. */
export function hasOwnAddresses(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return true;
  return Object.entries(value).every(([name, field]) =>
    typeof field === 'string' && MEDIA.has(name) ? isOwnAddress(field) : hasOwnAddresses(field),
  );
}
