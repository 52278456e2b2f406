import { useNavigation } from '@react-navigation/native';

/** The way back once a page has done its work. Whoever has left it meanwhile loses no other page. */
export function useLeave(): () => void {
  const navigation = useNavigation();
  return () => {
    if (navigation.isFocused()) navigation.goBack();
  };
}
