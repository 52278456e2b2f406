// First: it gives the phone's engine what browsers have, such as URL.
import 'expo';
import { AppRegistry, LogBox, Platform } from 'react-native';
import { Root } from '@/app/Root';
import { keepLongTouches } from '@/platform/device/longTouches';

// While developing on a phone these would cover the tabs; the console has them too.
LogBox.ignoreLogs([/^\[(Push|legend-list)\]/]);
keepLongTouches();
AppRegistry.registerComponent('Vorna', () => Root);

if (Platform.OS === 'web') {
  AppRegistry.runApplication('Vorna', { rootTag: document.getElementById('root') });
}
