import { Text } from 'react-native';

/** Stands for the icon font, which needs a running app. */
export default function Ionicons({ name }: { name: string }) {
  return <Text testID={`icon-${name}`} />;
}
