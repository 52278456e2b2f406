import { createStore, useStore } from '@/foundation/flow/store';
import { deviceRecord, textRecord } from '@/foundation/storage/storedRecord';

const record = deviceRecord(
  'vorna_wallet_selected_chain_id',
  textRecord((text) => text.trim() || undefined),
);

/** The one network that the wallet's pages show; null for all of them. Undefined until it has been read. */
const choice = createStore<string | null | undefined>(undefined);
void record.read().then((known) => {
  if (choice.get() === undefined) choice.set(known ?? null);
});

export const useSelectedWalletChainId = () => useStore(choice);
export const getSelectedWalletChainId = () => choice.get();

export function setSelectedWalletChainId(chainId: string | null): void {
  const chosen = chainId?.trim() || null;
  choice.set(chosen);
  void (chosen ? record.write(chosen) : record.remove());
}
