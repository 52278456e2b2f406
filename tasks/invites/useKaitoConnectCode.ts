import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { createKaitoConnectCode, kaitoLinkQuery } from '@/foundation/api/taskCenter/kaito';
import { queryClient } from '@/foundation/query/queryClient';
import { toastFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';

/** With less time left, a code can't be entered in time. */
const ALMOST_OVER_S = 1;

const secondsUntil = (endsAt: number) => Math.max(0, Math.floor((endsAt - Date.now()) / 1000));

/** A code that links this account with Kaito, and the seconds until it expires. */
export function useKaitoConnectCode(pulls: number) {
  const [code, setCode] = useState<{ code: string; endsAt: number }>();
  /** Undefined until the first answer. */
  const [secondsLeft, setLeft] = useState<number>();
  const minting = useAction(
    async () => {
      const next = await createKaitoConnectCode();
      // Counted by this phone's clock, which may differ from the service's; by the service's where it says no more.
      const endsAt =
        next.ttlSec > 0 ? Date.now() + next.ttlSec * 1000 : Date.parse(next.expiresAt) || 0;
      setCode({ code: next.code, endsAt });
      setLeft(secondsUntil(endsAt));
      // The last code may have linked the account, on another device.
      void queryClient.invalidateQueries({ queryKey: kaitoLinkQuery().queryKey });
      return next.code;
    },
    (error) => {
      setLeft((left) => left ?? 0);
      toastFailure('taskCenter.kaito.mintFailed')(error);
    },
  );

  const { run } = minting;
  const mint = useEffectEvent(() => void run());
  const isFocused = useIsFocused();
  // The code may have been used: each return to the page and each pull bring a new one, or leave the old one.
  useEffect(() => {
    if (isFocused) mint();
  }, [isFocused, pulls]);
  useEffect(() => {
    if (!code) return undefined;
    const timer = setInterval(() => setLeft(secondsUntil(code.endsAt)), 1000);
    return () => clearInterval(timer);
  }, [code]);

  return {
    code: code?.code,
    secondsLeft,
    isValid: !!code && (secondsLeft ?? 0) > ALMOST_OVER_S,
    isMinting: minting.isRunning,
    mint: () => run(),
  };
}
