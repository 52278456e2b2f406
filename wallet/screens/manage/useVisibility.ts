import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { setUserTokenVisibility, walletTokensKey } from '@/foundation/api/wallet/balances';
import { tokenKeyOf, type TokenKey, type TokenRef } from '@/foundation/api/wallet/tokens';
import { errorText } from '@/foundation/errors/errorText';
import { t } from '@/foundation/i18n/texts';
import { showToast } from '@/foundation/ui/toasts/toasts';

async function saveVisibility(token: TokenRef, isVisible: boolean): Promise<boolean> {
  try {
    await setUserTokenVisibility(token, isVisible);
  } catch (error) {
    showToast({ type: 'error', text1: errorText(error, 'assets.tokenVisibilityFailed') });
    return false;
  }
  const text1 = t(isVisible ? 'assets.tokenVisibilityShown' : 'assets.tokenVisibilityHidden');
  showToast({ type: 'success', text1 });
  return true;
}

/** Shows and hides tokens, one at a time. The list in sight keeps its order: only what was chosen changes. */
export function useVisibility() {
  const client = useQueryClient();
  const [chosen, setChosen] = useState<Readonly<Partial<Record<TokenKey, boolean>>>>({});
  const [busyKey, setBusyKey] = useState<TokenKey | null>(null);
  const setVisible = async (token: TokenRef, isVisible: boolean) => {
    if (busyKey) return;
    const key = tokenKeyOf(token);
    setBusyKey(key);
    if (await saveVisibility(token, isVisible)) {
      setChosen((known) => ({ ...known, [key]: isVisible }));
      // The pages behind this one read theirs again when they are seen.
      await client.invalidateQueries({ queryKey: walletTokensKey, refetchType: 'none' });
    }
    setBusyKey(null);
  };
  return { chosen, busyKey, setVisible };
}
