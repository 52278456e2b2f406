import { switchPrimaryWallet } from '@/foundation/api/account/wallets';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import { mergeAuthUser } from '@/foundation/api/userRecord';
import { serialQueue } from '@/foundation/flow/serialQueue';
import { beginOwnUserUpdate, readOwnUser } from '@/foundation/session/ownUser';
import { forSameAccount } from '@/foundation/session/perAccount';
import { setSelectedWalletAddress } from '@/foundation/session/sessionStore';
import { isSameAddress } from './activeWallet';

/** The last choice counts, however long the answer to an earlier one takes. */
const inOrder = serialQueue();

/** Chooses the wallet that pays, and that friends pay: the earlier one stays both until the service has agreed. */
export const chooseWallet = (address: string): Promise<void> =>
  inOrder(async () => {
    const changeOwnUser = beginOwnUserUpdate();
    const tell = () => switchPrimaryWallet({ walletAddress: address });
    const isTold = async () =>
      isSameAddress((await readOwnUser()).walletAddress, address) || undefined;
    await forSameAccount(() => confirmedChange<unknown>(tell, isTold));
    changeOwnUser((user) => {
      const wallets = user.wallets.map((wallet) =>
        wallet.chainType === 'evm'
          ? { ...wallet, isPrimary: isSameAddress(wallet.walletAddress, address) }
          : wallet,
      );
      return mergeAuthUser(user, { wallets });
    });
    setSelectedWalletAddress(address);
  });
