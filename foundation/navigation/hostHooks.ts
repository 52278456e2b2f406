import { createStore } from '@/foundation/flow/store';

/**
 * What the screen that is open offers to parts of the app that can't reach it. Whoever calls one
 * tests first that it is there.
 */
export interface HostHooks {
  __onChatSearch(conversationID: string): void;
  /** For whoever has opened the scanner to find out where to pay. */
  __onScanQRWalletAddressSuccess(address: string): void;
  /** Opens what a link of our own leads to; false for every other link. */
  __onAppLink(url: string): Promise<boolean>;
}

const hooks = createStore<Partial<HostHooks>>({});

export const hostHook = <Name extends keyof HostHooks>(name: Name): HostHooks[Name] | undefined =>
  hooks.get()[name];

/** Offers these until the returned function is called, which leaves alone what others offer by then. */
export function provideHostHooks(own: Partial<HostHooks>): () => void {
  hooks.set((all) => ({ ...all, ...own }));
  return () =>
    hooks.set((all) =>
      Object.fromEntries(
        Object.entries(all).filter(([name, hook]) => own[name as keyof HostHooks] !== hook),
      ),
    );
}
