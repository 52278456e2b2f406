import { useEngineData } from '@/foundation/chat/useEngineData';
import { useTexts } from '@/foundation/i18n/texts';
import { StoreName } from '@/platform/im/constants';
import { formatWalletAddress } from './assets/format';

/** Coins that have just been made name it as their sender. */
const NOBODY = /^0x0{40}$/;

/** What the user calls a friend; undefined for anybody else. */
export function useFriendName(userID: string | null | undefined): string | undefined {
  const friends = useEngineData(StoreName.FRIEND, 'friendList');
  const friend = userID ? friends.find((one) => one.userID === userID) : undefined;
  return friend && (friend.remark || friend.profile.nick || undefined);
}

/** Whom money has come from: a friend by name, anybody else by address. */
export function useSenderName(userID: string | null | undefined, address: string): string {
  const t = useTexts();
  const friend = useFriendName(userID);
  return friend ?? (NOBODY.test(address) ? t('wallet.issuer') : formatWalletAddress(address));
}
