import { infiniteQueryOptions, queryOptions } from '@tanstack/react-query';
import { accessToken } from '@/foundation/session/accessToken';
import { asFilledText, asIdText, asRecord, isRecord, type UnknownRecord } from './records';
import { askWallet, recordsOf, withQuery } from './wallet';
import { asWebLink, type NftRef } from './walletTokens';

const PAGE = 20;

export interface NftCollection {
  name: string | null;
  slug: string | null;
  officialWebsite: string | null;
  description: string | null;
  image: string | null;
  discordUrl: string | null;
  twitterUrl: string | null;
}

export interface NftItem {
  chainId: string;
  contractAddress: string | null;
  tokenId: string;
  name: string | null;
  image: string | null;
  imageThumbnail: string | null;
  imagePreviewUrl: string | null;
  animationUrl: string | null;
  ownerAddress: string | null;
  tokenStandard: string | null;
  openseaUrl: string | null;
  etherscanUrl: string | null;
  collection: NftCollection | null;
}

export interface NftDetail extends NftItem {
  tokenUri: string | null;
  attributes: { trait_type: string; value: string }[];
}

const text = (value: unknown) => asFilledText(value)?.trim() ?? null;

/** Pictures may travel inside the answer itself. */
const asPicture = (value: unknown) => {
  const link = text(value);
  return link?.startsWith('data:image/') ? link : asWebLink(link);
};

const readCollection = (record: UnknownRecord): NftCollection => ({
  name: text(record.name),
  slug: text(record.slug),
  officialWebsite: asWebLink(record.officialWebsite),
  description: text(record.description),
  image: asPicture(record.image),
  discordUrl: asWebLink(record.discordUrl),
  twitterUrl: asWebLink(record.twitterUrl),
});

const readNft = (record: UnknownRecord, chainId: string): NftItem => ({
  chainId: asIdText(record.chainId) || chainId,
  contractAddress: text(record.contractAddress),
  tokenId: asIdText(record.tokenId),
  name: text(record.name),
  image: asPicture(record.image),
  imageThumbnail: asPicture(record.imageThumbnail),
  imagePreviewUrl: asPicture(record.imagePreviewUrl),
  animationUrl: asWebLink(record.animationUrl),
  ownerAddress: text(record.ownerAddress),
  tokenStandard: text(record.tokenStandard),
  openseaUrl: asWebLink(record.openseaUrl),
  etherscanUrl: asWebLink(record.etherscanUrl),
  collection: isRecord(record.collection) ? readCollection(record.collection) : null,
});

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

async function readNfts(walletAddress: string, { chainId, cursor }: NftPlace) {
  const path = withQuery('nfts', { chainId, walletAddress, cursor, limit: PAGE });
  const answer = asRecord(await askWallet(accessToken(), path));
  const next = answer.hasMore === true ? asIdText(answer.cursor) : '';
  const items = recordsOf(answer.items).map((item) => readNft(item, chainId));
  return { items, next: next ? [{ chainId, cursor: next }] : [] };
}

/** What a wallet holds on some chains, a page of each at a time: they are listed for one chain alone. */
export const nftsQuery = (wallet: { chainIds: readonly string[]; walletAddress: string }) =>
  infiniteQueryOptions({
    queryKey: ['wallet', 'nfts', wallet],
    initialPageParam: wallet.chainIds.map((chainId): NftPlace => ({ chainId, cursor: '' })),
    async queryFn({ pageParam: places }) {
      const answers = await Promise.allSettled(
        places.map((place) => readNfts(wallet.walletAddress, place)),
      );
      const pages = answers.flatMap((one) => (one.status === 'fulfilled' ? one.value : []));
      const failures = answers.flatMap((one, at) =>
        one.status === 'rejected' ? { place: places[at], reason: one.reason as unknown } : [],
      );
      if (pages.length === 0 && failures[0]) throw failures[0].reason;
      return {
        items: pages.flatMap(({ items }) => items),
        // A chain that gave no answer keeps nobody from the others, and is asked again with the next page.
        next: [
          ...pages.flatMap(({ next }) => next),
          ...failures.flatMap(({ place }) => place ?? []),
        ],
      };
    },
    getNextPageParam: ({ next }) => (next.length > 0 ? next : undefined),
    // What came in meanwhile moves the pages: one may stand on two of them.
    select({ pages }) {
      const items = pages.flatMap((page) => page.items);
      return [...new Map(items.map((item) => [nftKeyOf(item), item])).values()];
    },
  });

export const nftDetailQuery = ({ chainId, contractAddress, tokenId }: NftRef) =>
  queryOptions({
    queryKey: ['wallet', 'nft', chainId, contractAddress, tokenId],
    async queryFn(): Promise<NftDetail> {
      const place = [contractAddress, tokenId].map(encodeURIComponent).join('/');
      const record = asRecord(
        await askWallet(accessToken(), withQuery(`nfts/${place}`, { chainId })),
      );
      return {
        ...readNft(record, chainId),
        tokenUri: text(record.tokenUri),
        attributes: recordsOf(record.attributes).map(({ trait_type, value }) => ({
          trait_type: asIdText(trait_type),
          value: typeof value === 'boolean' ? String(value) : asIdText(value),
        })),
      };
    },
  });
