import { BackHandler } from 'react-native';

/** One step back closes the panel before it leaves the page. Gives the way to forget it. */
export function closeOnBack(close: () => void): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    close();
    return true;
  });
  return () => subscription.remove();
}
