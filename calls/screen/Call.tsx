import { useEffect, useState } from 'react';
import { callOverlay, registerRunningCall, type LiveKitCallTarget } from '@/calls/callOverlay';
import { handOverRing } from '@/calls/ringing/ringHandoff';
import { createCallSession } from '@/calls/session/callSession';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { usePerson } from '@/social/profile/person';
import { CallScreen } from './CallScreen';
import { MiniCallWindow } from './MiniCallWindow';
import { nameAmong } from './nameAmong';

/** Minimised, it keeps its session, and with it the room. */
export function Call({ target }: { target: LiveKitCallTarget }) {
  const t = useTexts();
  const { minimized, connectedAt } = useStore(callOverlay);
  const [session] = useState(() => createCallSession(target));
  const { peerImUserId, peerName, mode, mediaType } = target;
  const person = usePerson({ userID: peerImUserId });
  const peerLabel = nameAmong(peerImUserId, person.name, peerName) ?? t('livekitCall.peer');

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
    const call = { callId, peerImUserId, mediaType, callerName: peerLabel };
    return handOverRing({ ...call, isRinging, isAudioReady });
  }, [session, mode, callId, peerImUserId, mediaType, peerLabel]);

  const seen = { peerLabel, avatar: person.avatar, connectedAt };
  return minimized ? (
    <MiniCallWindow {...seen} mode={mode} />
  ) : (
    <CallScreen {...seen} session={session} />
  );
}
