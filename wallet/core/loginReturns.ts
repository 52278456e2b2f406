/** Hands return links to the login screen; one that comes while nobody listens is kept for later. */
export function loginReturns(keepForLater: (url: string) => Promise<void>) {
  const listeners = new Set<(url: string) => void>();
  return {
    subscribe(listener: (url: string) => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    async deliver(url: string) {
      if (listeners.size === 0) await keepForLater(url);
      else for (const listener of [...listeners]) listener(url);
    },
  };
}
