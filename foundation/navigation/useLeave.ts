import { StackActions, useNavigation, useRoute } from '@react-navigation/native';

/** Returns a function that closes the page once its work is done. Pages opened above it meanwhile stay. */
export function useLeave(): () => void {
  const navigation = useNavigation();
  const { key } = useRoute();
  return () => {
    const pages = navigation.getState();
    if (!pages?.routes.some((page) => page.key === key)) return;
    navigation.dispatch({ ...StackActions.pop(), source: key, target: pages.key });
  };
}
