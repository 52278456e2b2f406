import { hostHook } from '@/foundation/navigation/hostHooks';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { onShowUserInfo } from '@/foundation/people/profileLayer';
import type { ScanResult } from './scanResult';

type Found = Exclude<ScanResult, { kind: 'nothing' }>;

/**
 * Hands the address to whoever wanted to pay, or leads on: where a link of the app leads, such as an
 * invitation, else to the person or group.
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
