import { NavigationContext } from '@react-navigation/native';
import { use, useEffect } from 'react';

/** Names the page in the title of the browser's window, from which whoever hears the app learns where they are. */
export function usePageTitle(title: string): void {
  // Undefined in layers above the pages.
  const navigation = use(NavigationContext);
  useEffect(() => navigation?.setOptions({ title }), [navigation, title]);
}
