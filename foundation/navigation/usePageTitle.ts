import { NavigationContext } from '@react-navigation/native';
import { use, useEffect } from 'react';

/** Shows the page's name in the title of the browser window, which screen readers read aloud. */
export function usePageTitle(title: string): void {
  // Undefined in layers above the pages.
  const navigation = use(NavigationContext);
  useEffect(() => navigation?.setOptions({ title }), [navigation, title]);
}
