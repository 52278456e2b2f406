const KB = 1024;
const MB = KB * KB;

function sizeText(bytes: number): string {
  if (!Number.isFinite(bytes) || bytes <= 0) return '0 B';
  if (bytes < KB) return `${Math.round(bytes)} B`;
  return bytes < MB ? `${(bytes / KB).toFixed(1)} KB` : `${(bytes / MB).toFixed(1)} MB`;
}

/** "1.5 KB / 1.0 MB · 0%"; undefined while the total size is unknown. */
export function downloadedPart(
  received: number,
  total: number,
): { percent: number; text: string } | undefined {
  if (!(total > 0)) return undefined;
  const percent = Math.min(100, Math.max(0, Math.floor((100 * received) / total)));
  return { percent, text: `${sizeText(received)} / ${sizeText(total)} · ${percent}%` };
}
