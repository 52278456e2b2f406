import { tokenKeyOf, type TokenBalance, type TokenKey } from '@/foundation/api/wallet/tokens';

export interface TokenManageItem extends TokenBalance {
  isVisible: boolean;
}

/** The added tokens in their order, then those that are only in the hidden list; each once. */
export function mergeManageListItems(
  added: readonly TokenBalance[],
  hidden: readonly TokenBalance[],
): TokenManageItem[] {
  const items = new Map<TokenKey, TokenManageItem>();
  for (const token of added) items.set(tokenKeyOf(token), { ...token, isVisible: true });
  for (const token of hidden) {
    const key = tokenKeyOf(token);
    // The record of an added token has more fields, such as its balance.
    const known = items.get(key) ?? { ...token, balance: token.balance ?? '0' };
    items.set(key, { ...known, isVisible: false });
  }
  return [...items.values()];
}
