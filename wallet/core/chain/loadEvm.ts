/** Loaded on demand: the cryptography takes a phone a while to load. */
export const loadEvm = () => import('@/platform/wallets/evm');
