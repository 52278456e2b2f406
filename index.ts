// First: it gives the phone's engine what browsers have, such as URL.
import 'expo';
import { AppRegistry, Platform } from 'react-native';
import { Root } from '@/app/Root';

AppRegistry.registerComponent('Vorna', () => Root);

if (Platform.OS === 'web') {
  AppRegistry.runApplication('Vorna', { rootTag: document.getElementById('root') });
}
