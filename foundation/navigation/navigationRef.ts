import { createNavigationContainerRef } from '@react-navigation/native';
import type { RootStackParamList } from './routes';

/** The one way to move between screens from outside a screen. Ask `isReady()` first. */
export const navigationRef = createNavigationContainerRef<RootStackParamList>();
