import { Linking } from 'react-native';

/** The link that started the app; null after any other start. */
export const getLaunchLink = (): Promise<string | null> => Linking.getInitialURL();

/** Hears every link that is opened while the app runs. */
export function onAppLink(listener: (url: string) => void): () => void {
  const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
  return () => subscription.remove();
}
