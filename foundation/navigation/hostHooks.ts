import { createStore } from '@/foundation/flow/store';

/**
 * Functions that the open screen offers to parts of the app that can't import it. Check that one exists before calling
 * it.
 */
export interface HostHooks {
  __onChatSearch(conversationID: string): void;
  /** Receives a scanned wallet address, for the page that has opened the scanner. */
  __onScanQRWalletAddressSuccess(address: string): void;
  /** Opens one of our own links; false for every other link. */
  __onAppLink(url: string): Promise<boolean>;
}

const hooks = createStore<Partial<HostHooks>>({});

export const hostHook = <Name extends keyof HostHooks>(name: Name): HostHooks[Name] | undefined =>
  hooks.get()[name];

/**
 * Offers these functions until the returned one is called, which doesn't remove those that others have offered
 * since.
 */
export function provideHostHooks(own: Partial<HostHooks>): () => void {
  hooks.set((all) => ({ ...all, ...own }));
  return () =>
    hooks.set((all) =>
      Object.fromEntries(
        Object.entries(all).filter(([name, hook]) => own[name as keyof HostHooks] !== hook),
      ),
    );
}
