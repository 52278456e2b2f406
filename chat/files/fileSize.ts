const UNITS = ['B', 'KB', 'MB', 'GB', 'TB'];

/** Formats a number of bytes, or a size that the sender has written out; "" for anything else. */
export function formatAttachmentSize(size: number | string | null | undefined): string {
  if (size === undefined || size === null || size === '') return '';
  const written = /^(\d+(?:\.\d+)?)\s*([KMGT]?B)$/i.exec(String(size).trim());
  if (written) return `${written[1]} ${written[2]?.toUpperCase()}`;
  const bytes = Number(size);
  if (!Number.isFinite(bytes) || bytes < 0) return '';
  const power =
    bytes > 0 ? Math.max(0, Math.min(4, Math.floor(Math.log(bytes) / Math.log(1024)))) : 0;
  const amount = bytes / 1024 ** power;
  return `${power === 0 ? Math.round(amount) : amount.toFixed(2)} ${UNITS[power]}`;
}
