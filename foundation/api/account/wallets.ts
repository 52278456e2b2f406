import * as z from 'zod/mini';
import { api } from '@/foundation/api/client';
import { filledText, id } from '@/foundation/schemas/schemas';
import type { ChainType, SignedWallet } from './signIn';

export const bindWalletAddress = (signed: SignedWallet) =>
  api.post('/user-api/auth/wallet/bind', { chainType: 'evm', ...signed }, { failed: null });

export const switchPrimaryWallet = (request: { walletAddress: string; chainType?: ChainType }) =>
  api.patch(
    '/user-api/auth/wallet/primary',
    { chainType: 'evm', ...request },
    {
      read: z.object({
        success: z.literal(true),
        wallet: z.looseObject({ walletAddress: filledText }),
      }),
      failed: 'failure.primaryWallet',
    },
  );

export const requestGenerateWallet = () =>
  api.post(
    '/user-api/wallet/generate',
    { chainType: 'evm' },
    { read: z.object({ walletAddress: id }), failed: 'failure.noWalletAddress' },
  );
