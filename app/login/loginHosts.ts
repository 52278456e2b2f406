const cut = (base: string) => base.trim().replace(/\/+$/, '');

/**
 * The hosts that may serve the sign-in page, in the order in which they are tried.
 * People type their password there, so a second host counts only when the build names one.
 */
export function buildLoginWebViewCandidates(base: string, fallback?: string): string[] {
  const hosts = [base, fallback ?? ''].map(cut).filter((host) => /^https?:\/\/[^/]/i.test(host));
  return [...new Set(hosts)];
}

const originOf = (url: string) => {
  try {
    return new URL(url).origin.toLowerCase();
  } catch {
    return undefined;
  }
};

export function isFromLoginHost(pageUrl: string, candidates: readonly string[]): boolean {
  const origin = originOf(pageUrl);
  return origin !== undefined && candidates.some((candidate) => originOf(candidate) === origin);
}
