import { useEffect, useEffectEvent, useState } from 'react';
import { createKaitoConnectCode } from '@/foundation/api/taskCenter/kaito';
import { useAction } from '@/foundation/ui/useAction';

/** With less time left, a code can't be entered in time. */
const ALMOST_OVER_S = 1;

const secondsUntil = (endsAt: number) => Math.max(0, Math.floor((endsAt - Date.now()) / 1000));

/** A code that links this account with Kaito, and the seconds until it expires. */
export function useKaitoConnectCode() {
  const [code, setCode] = useState<{ code: string; endsAt: number }>();
  const [secondsLeft, setLeft] = useState(0);
  const minting = useAction(async () => {
    const next = await createKaitoConnectCode();
    // Counted by this phone's clock, which may differ from the service's.
    setCode({ code: next.code, endsAt: Date.now() + next.ttlSec * 1000 });
    setLeft(next.ttlSec);
    return next.code;
  }, 'taskCenter.kaito.mintFailed');

  const { run } = minting;
  const mintFirst = useEffectEvent(() => void run());
  useEffect(() => mintFirst(), []);
  useEffect(() => {
    if (!code) return undefined;
    const timer = setInterval(() => setLeft(secondsUntil(code.endsAt)), 1000);
    return () => clearInterval(timer);
  }, [code]);

  return {
    code: code?.code,
    secondsLeft,
    isValid: !!code && secondsLeft > ALMOST_OVER_S,
    isMinting: minting.isRunning,
    mint: () => run(),
  };
}
