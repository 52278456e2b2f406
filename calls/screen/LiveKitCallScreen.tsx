import { useEffect, useState } from 'react';
import { callOverlay, registerRunningCall, type LiveKitCallTarget } from '@/calls/callOverlay';
import { startRingHandoff } from '@/calls/ringing/ringHandoff';
import { createCallSession } from '@/calls/session/callSession';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { usePersonProfile } from '@/social/profile/personProfile';
import { CallScreenLayout } from './CallScreenLayout';
import { MiniCallWindow } from './MiniCallWindow';
import { pickPeerName } from './pickPeerName';

const NAME_MS = 1000;

/** For screen readers, which should say who is calling: waits a moment for a name that is still loading. */
function useIsNamed(hasName: boolean): boolean {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), NAME_MS);
    return () => clearTimeout(timer);
  }, []);
  return hasName || isLate;
}

/** Minimised, it keeps its session, and with it the room. */
export function LiveKitCallScreen({ target }: { target: LiveKitCallTarget }) {
  const t = useTexts();
  const { minimized, connectedAt } = useStore(callOverlay);
  const [session] = useState(() => createCallSession(target));
  const { peerImUserId, peerName, mode, mediaType } = target;
  const person = usePersonProfile({ userID: peerImUserId });
  const name = pickPeerName(peerImUserId, person.name, peerName);
  const peerLabel = name ?? t('livekitCall.peer');
  const isNamed = useIsNamed(name !== undefined || !person.isLoading);

  useEffect(() => {
    const unregister = registerRunningCall({
      callId: () => session.now.get().callId,
      hangup: session.hangUp,
      ...(mode === 'incoming' && { accept: session.accept }),
    });
    const end = session.begin();
    return () => {
      end();
      unregister();
    };
  }, [session, mode]);

  const callId = target.callId ?? '';
  useEffect(() => {
    if (mode !== 'incoming' || !callId) return undefined;
    const { isRinging, isAudioReady } = session;
    const call = { callId, peerImUserId, mediaType, callerName: name };
    return startRingHandoff({ ...call, isRinging, isAudioReady });
  }, [session, mode, callId, peerImUserId, mediaType, name]);

  const seen = { peerLabel, avatar: person.avatar, connectedAt };
  if (!isNamed) return null;
  return minimized ? (
    <MiniCallWindow {...seen} mode={mode} />
  ) : (
    <CallScreenLayout {...seen} session={session} />
  );
}
