import { hostHook } from '@/foundation/navigation/hostHooks';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { onShowUserInfo } from '@/foundation/people/profileLayer';
import type { ScanResult } from './scanResult';

/** Leads on to the person or group, or hands the address to whoever wanted to pay. */
export function openScanned({ kind, value }: Exclude<ScanResult, { kind: 'nothing' }>): void {
  if (kind === 'address') hostHook('__onScanQRWalletAddressSuccess')?.(value);
  else if (kind === 'user') {
    onShowUserInfo({ userID: value, scanPreview: true, addFriendEntry: 'scan' });
  } else {
    navigationRef.navigate('Main', {
      screen: 'ChatTab',
      params: { screen: 'SearchJoinGroup', params: { groupId: value, fromQr: true } },
    });
  }
}
