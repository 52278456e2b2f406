import { NavigationContext } from '@react-navigation/native';
import { use, useEffect } from 'react';

/** Names the page in the title of the browser's window, from which whoever hears the app learns where they are. */
export function usePageTitle(title: string): void {
  // What lies over the pages has none.
  const navigation = use(NavigationContext);
  useEffect(() => navigation?.setOptions({ title }), [navigation, title]);
}
