import NetInfo from '@react-native-community/netinfo';

// No reachability checks: our own connections notice when the services can't be reached, and no other host is asked.
NetInfo.configure({ reachabilityShouldRun: () => false });

let isAway = false;
NetInfo.addEventListener(({ isConnected }) => {
  isAway = isConnected === false;
});

/** Whether the device knows that it has no network. */
export const isOffline = (): boolean => isAway;

/** Calls `listener` whenever the device's network has come, gone or changed. Returns a function that stops it. */
export function onNetworkChange(listener: () => void): () => void {
  let known: string | undefined;
  return NetInfo.addEventListener(({ type, isConnected }) => {
    const now = `${type} ${isConnected}`;
    if (known !== undefined && known !== now) listener();
    known = now;
  });
}
