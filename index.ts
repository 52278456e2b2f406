import { AppRegistry } from 'react-native';
import { Root } from '@/app/Root';

AppRegistry.registerComponent('Vorna', () => Root);
