import { useEngineData } from '@/foundation/chat/useEngineData';
import { useTexts } from '@/foundation/i18n/texts';
import { StoreName } from '@/platform/im/constants';
import { formatWalletAddress } from './assets/format';

/** Newly minted coins name the zero address as their sender. */
const NOBODY = /^0x0{40}$/;

/** The user's name for a friend; undefined for anybody else. */
export function useFriendName(userID: string | null | undefined): string | undefined {
  const friends = useEngineData(StoreName.FRIEND, 'friendList');
  const friend = userID ? friends.find((one) => one.userID === userID) : undefined;
  return friend && (friend.remark || friend.profile.nick || undefined);
}

/** The sender of a payment: a friend by name, anybody else by address. */
export function useSenderName(userID: string | null | undefined, address: string): string {
  const t = useTexts();
  const friend = useFriendName(userID);
  return friend ?? (NOBODY.test(address) ? t('wallet.issuer') : formatWalletAddress(address));
}
