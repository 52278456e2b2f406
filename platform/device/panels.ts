import { BackHandler } from 'react-native';

/**
 * Registers an open panel: one step back closes it before it leaves the page. Returns a function that unregisters
 * it.
 */
export function closeOnBack(close: () => void): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    close();
    return true;
  });
  return () => subscription.remove();
}
