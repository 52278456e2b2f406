import { useEffect } from 'react';
import { preloadScreens } from '@/foundation/navigation/lazyScreen';
import { useAuth } from '@/foundation/session/AuthProvider';
import { fetchAhead } from '@/platform/device/fetchAhead';
import { runAutoUpdateCheck } from '@/settings/appUpdateCheck';
import { MainTabs } from './navigation/MainTabs';
import { rooms } from './rooms';

/** The first list has been drawn and read by then. */
const SETTLED_MS = 4000;
/** It stands, and the next tap may go to another tab. */
const SHOWN_MS = 1000;

const layers = rooms.flatMap((room) => room.layers ?? []);
const lateParts = rooms.flatMap((room) => room.lateParts ?? []);
const services = rooms.flatMap((room) => room.whileSignedIn ?? []);

/** What a signed-in user lives in, and the services that run for as long as they are signed in. */
export function MainWithUserProfile() {
  const me = useAuth().auth?.im.userId;
  useEffect(() => void runAutoUpdateCheck(), []);
  useEffect(() => {
    const timers = [
      setTimeout(() => void preloadScreens('tabs'), SHOWN_MS),
      setTimeout(() => void preloadScreens('all').then(() => fetchAhead(lateParts)), SETTLED_MS),
    ];
    return () => timers.forEach(clearTimeout);
  }, []);
  useEffect(() => {
    if (!me) return undefined;
    const ends = services.map((begin) => begin());
    return () => ends.forEach((end) => end?.());
  }, [me]);
  return (
    <>
      <MainTabs />
      {layers.map((Layer, place) => (
        <Layer key={place} />
      ))}
    </>
  );
}
