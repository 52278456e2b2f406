import { CommonActions, StackActions } from '@react-navigation/native';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import type { Destination } from './menuPaths';

/** Opens the page. Those of "Me" open in its tab, so that the way back follows the path in the answer. */
export function openDestination({ route, params }: Destination): void {
  if (params) return navigationRef.dispatch(CommonActions.navigate(route, params));
  const inTab = { screen: route, initial: false };
  navigationRef.dispatch(StackActions.popTo('Main', { screen: 'ProfileTab', params: inTab }));
}
