import { hostHook } from '@/foundation/navigation/hostHooks';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { onShowUserInfo } from '@/foundation/people/profileLayer';
import type { ScanResult } from './scanResult';

type Found = Exclude<ScanResult, { kind: 'nothing' }>;

/**
 * Opens a scanned code: passes an address to the payment page that asked for it, follows a link of the app, such as an
 * invitation, or opens the person or group.
 */
export async function openScanResult({ kind, value }: Found, text: string): Promise<void> {
  if (kind === 'address') return hostHook('__onScanQRWalletAddressSuccess')?.(value);
  if (await hostHook('__onAppLink')?.(text)) return;
  if (kind === 'user') {
    onShowUserInfo({ userID: value, scanPreview: true, addFriendEntry: 'scan' });
  } else {
    navigationRef.navigate('Main', {
      screen: 'ChatTab',
      params: { screen: 'SearchJoinGroup', params: { groupId: value, fromQr: true } },
    });
  }
}
