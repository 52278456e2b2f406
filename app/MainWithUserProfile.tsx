import { useEffect } from 'react';
import { preloadScreens } from '@/foundation/navigation/lazyScreen';
import { preloadParts } from '@/platform/device/preloadParts';
import { runAutoUpdateCheck } from '@/settings/appUpdateCheck';
import { MainTabs } from './navigation/MainTabs';
import { rooms } from './rooms';
import { useServices } from './session/useServices';

/** The first list has been drawn and read by then. */
const SETTLED_MS = 4000;
/** The delay before the code of other tabs is loaded, after the first tab is shown. */
const SHOWN_MS = 1000;

const layers = rooms.flatMap((room) => room.layers ?? []);
const lateParts = rooms.flatMap((room) => room.lateParts ?? []);
const services = rooms.flatMap((room) => room.whileSignedIn ?? []);

/** The app for a signed-in user, with the services that run during the session. */
export function MainWithUserProfile() {
  useEffect(() => void runAutoUpdateCheck(), []);
  useEffect(() => {
    const timers = [
      setTimeout(() => void preloadScreens('tabs'), SHOWN_MS),
      setTimeout(() => void preloadScreens('all').then(() => preloadParts(lateParts)), SETTLED_MS),
    ];
    return () => timers.forEach(clearTimeout);
  }, []);
  useServices(services);
  return (
    <>
      <MainTabs />
      {layers.map((Layer, place) => (
        <Layer key={place} />
      ))}
    </>
  );
}
