import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import * as z from 'zod/mini';
import {
  flag,
  listOf,
  transformed,
  maybeTextOrNumber,
  textOrNumber,
} from '@/foundation/schemas/schemas';
import { isWorthAnotherTry } from '@/foundation/outbox/outbox';
import { api } from './client';
import { asWebLink, webLink, type NftRef } from '@/foundation/api/wallet/tokens';
import { walletKey } from '@/foundation/api/wallet/walletCalls';

const PAGE = 20;

const FAILED = { failed: 'walletError.requestFailed' } as const;

/** Pictures may travel inside the answer itself. */
const picture = transformed(maybeTextOrNumber, (link) =>
  link?.startsWith('data:image/') ? link : asWebLink(link),
);

const collection = z.object({
  name: maybeTextOrNumber,
  slug: maybeTextOrNumber,
  officialWebsite: webLink,
  description: maybeTextOrNumber,
  image: picture,
  discordUrl: webLink,
  twitterUrl: webLink,
});

const nft = z.object({
  chainId: textOrNumber,
  contractAddress: maybeTextOrNumber,
  tokenId: textOrNumber,
  name: maybeTextOrNumber,
  image: picture,
  imageThumbnail: picture,
  imagePreviewUrl: picture,
  animationUrl: webLink,
  ownerAddress: maybeTextOrNumber,
  tokenStandard: maybeTextOrNumber,
  openseaUrl: webLink,
  etherscanUrl: webLink,
  collection: z.catch(z.nullable(collection), null),
});
export type NftItem = z.infer<typeof nft>;

const attribute = z.object({
  trait_type: textOrNumber,
  value: transformed(z.union([z.boolean(), textOrNumber]), String),
});
const nftDetail = z.extend(nft, { tokenUri: maybeTextOrNumber, attributes: listOf(attribute) });
export type NftDetail = z.infer<typeof nftDetail>;

export const nftKeyOf = ({ chainId, contractAddress, tokenId }: NftItem) =>
  `${chainId}-${contractAddress ?? 'na'}-${tokenId}`;

export const getNftDisplayImage = ({ image, imagePreviewUrl, imageThumbnail }: NftItem) =>
  image ?? imagePreviewUrl ?? imageThumbnail;

export const getNftThumbnail = ({ image, imagePreviewUrl, imageThumbnail }: NftItem) =>
  imageThumbnail ?? imagePreviewUrl ?? image;

interface NftPlace {
  chainId: string;
  cursor: string;
}

const nftPage = z.object({ items: listOf(nft), cursor: textOrNumber, hasMore: flag });

async function readNfts(walletAddress: string, { chainId, cursor }: NftPlace, signal: AbortSignal) {
  const query = { chainId, walletAddress, cursor, limit: PAGE };
  const page = await api.get('/api/wallet/nfts', { query, read: nftPage, signal, ...FAILED });
  const items = page.items.map((item) => ({ ...item, chainId: item.chainId || chainId }));
  return { items, next: page.hasMore && page.cursor ? [{ chainId, cursor: page.cursor }] : [] };
}

/** The NFTs of a wallet on some chains, a page of each chain at a time: the service lists one chain alone. */
export const nftsQuery = (wallet: { chainIds: readonly string[]; walletAddress: string }) =>
  infiniteQueryOptions({
    queryKey: [...walletKey, 'nfts', wallet],
    initialPageParam: wallet.chainIds.map((chainId): NftPlace => ({ chainId, cursor: '' })),
    async queryFn({ pageParam: places, signal }) {
      const answers = await Promise.allSettled(
        places.map((place) => readNfts(wallet.walletAddress, place, signal)),
      );
      const pages = answers.flatMap((one) => (one.status === 'fulfilled' ? one.value : []));
      const failures = answers.flatMap((one, at) =>
        one.status === 'rejected' ? { place: places[at], reason: one.reason as unknown } : [],
      );
      const hasMore = pages.some(({ items, next }) => items.length > 0 || next.length > 0);
      // "No NFTs" would be wrong while a chain that may have some hasn't answered.
      const open = failures.find(({ reason }) => pages.length === 0 || isWorthAnotherTry(reason));
      if (!hasMore && open) throw open.reason;
      return {
        items: pages.flatMap(({ items }) => items),
        // A chain without an answer doesn't stop the others, and is asked again with the next page.
        next: [
          ...pages.flatMap(({ next }) => next),
          ...failures.flatMap(({ place }) => place ?? []),
        ],
        missing: failures.flatMap(({ place, reason }) =>
          place ? { chainId: place.chainId, reason } : [],
        ),
      };
    },
    getNextPageParam: ({ next }) => (next.length > 0 ? next : undefined),
    // New NFTs move the pages, so one may stand on two of them.
    select({ pages }) {
      const items = pages.flatMap((page) => page.items);
      return {
        items: [...new Map(items.map((item) => [nftKeyOf(item), item])).values()],
        /** The chains that the newest page lacks, and why. */
        missing: pages.at(-1)?.missing ?? [],
      };
    },
  });

export const nftDetailQuery = ({ chainId, contractAddress, tokenId }: NftRef) =>
  queryOptions({
    queryKey: [...walletKey, 'nft', chainId, contractAddress, tokenId],
    async queryFn({ signal }): Promise<NftDetail> {
      const place = [contractAddress, tokenId].map(encodeURIComponent).join('/');
      const call = { query: { chainId }, read: nftDetail, signal, ...FAILED };
      const detail = await api.get(`/api/wallet/nfts/${place}`, call);
      return { ...detail, chainId: detail.chainId || chainId };
    },
  });
