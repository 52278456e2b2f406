import { useEffect } from 'react';
import type { Room } from '@/chat/room.types';
import { useAuth } from '@/foundation/session/AuthProvider';

/** Runs services of the feature folders as long as the same user is signed in. */
export function useServices(services: NonNullable<Room['whileSignedIn']>): void {
  const me = useAuth().auth?.im.userId;
  useEffect(() => {
    if (!me) return undefined;
    const ends = services.map((begin) => begin());
    return () => ends.forEach((end) => end?.());
  }, [me, services]);
}
