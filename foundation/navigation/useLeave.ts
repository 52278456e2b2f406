import { StackActions, useNavigation, useRoute } from '@react-navigation/native';

/** The way back once a page has done its work. What has been opened above it meanwhile stays. */
export function useLeave(): () => void {
  const navigation = useNavigation();
  const { key } = useRoute();
  return () => {
    const pages = navigation.getState();
    if (!pages?.routes.some((page) => page.key === key)) return;
    navigation.dispatch({ ...StackActions.pop(), source: key, target: pages.key });
  };
}
