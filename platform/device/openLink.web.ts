import { delay } from '@/foundation/flow/withTimeout';

/** These run or read inside the page that opens them. */
const REFUSED = ['javascript:', 'data:', 'vbscript:', 'file:', 'blob:'];

/** How long a browser takes at most to hand a link to another program. */
const HANDOVER_MS = 1000;

/** Reads the scheme as the browser does, which skips blanks and line breaks even inside it. */
function schemeOf(url: string): string | undefined {
  return URL.canParse(url) ? new URL(url).protocol : undefined;
}

export async function canOpenLink(url: string): Promise<boolean> {
  const scheme = schemeOf(url);
  return scheme !== undefined && !REFUSED.includes(scheme);
}

/** Opens a link in a new window or another program; false when it is refused or nothing took it. */
export async function openLink(url: string): Promise<boolean> {
  if (!(await canOpenLink(url))) return false;
  if (!/^https?:$/.test(schemeOf(url) ?? '')) return openProgram(url);
  const page = window.open(url, '_blank');
  // The other page must not reach back into this one.
  if (page) page.opener = null;
  return page !== null;
}

/**
 * Opens a link that is still being loaded at the tap. Browsers block windows that open later, so this one opens first
 * and waits. Fails when loading fails.
 */
export async function openComingLink(coming: Promise<string>): Promise<boolean> {
  const page = window.open('/waiting.html', '_blank');
  try {
    const url = await coming;
    if (!page || !/^https?:$/.test(schemeOf(url) ?? '')) {
      page?.close();
      return openLink(url);
    }
    page.opener = null;
    page.location.replace(url);
    return true;
  } catch (error) {
    page?.close();
    throw error;
  }
}

/** The browser never tells whether a program took the link, but the window then loses the focus. */
async function openProgram(url: string): Promise<boolean> {
  const leaving = new Promise<boolean>((resolve) =>
    window.addEventListener('blur', () => resolve(true), { once: true }),
  );
  const link = document.createElement('a');
  link.href = url;
  link.click();
  return Promise.race([leaving, delay(HANDOVER_MS).then(() => false)]);
}
