/*
 * Collects one set of route parameters for each page that can't open without them. They come from
 * fixed values, from the local accounts and groups, and from the first entries of lists that are
 * read over the API. `giveRedpackets` has to finish before the first read, so that the lists are
 * fetched after whatever it changes.
 */
import type { PlainRouteName, RouteName, ScreenProps } from '@/foundation/navigation/routes';
import { contracts } from '@/local/chain/contracts';
import { giveRedpackets } from '@/local/seed/redpackets';
import type { LocalContext } from '@/local/service';

/**
 * Leaving out the plain routes keeps just those with parameters, so a route of that kind without
 * an entry below fails to compile.
 */
type GivenPages = {
  [Name in Exclude<RouteName, PlainRouteName>]: ScreenProps<Name>['route']['params'];
};

const WALLET = '0x4F75316af23553A865957A0e637F1B82cbB4A629';
const VORNA_COIN = { chainId: '31337', tokenAddress: contracts.vorna, symbol: 'VTC', decimals: 18 };

/**
 * The parameters with which Maya's phone opens the pages that need some; the compiler asks for those of a new page.
 * `read` calls the core API in her name.
 */
export async function givenPages(
  context: LocalContext,
  // eslint-disable-next-line @typescript-eslint/no-explicit-any
  read: (path: string) => Promise<any>,
): Promise<GivenPages> {
  await giveRedpackets(context);
  const { accounts, im } = context;
  const maya = accounts.byEmail('maya@vorna.local')?.imUserId ?? '';
  const leo = accounts.byEmail('leo@vorna.local')?.imUserId ?? '';
  // A user without groups gives an empty `groupID` instead of an error here.
  const [groupID = ''] = im.as(maya, 'getGroups', null).map((group) => group.groupID);
  // `read` gives `any`, so the compiler checks none of these shapes. An empty list leaves its
  // first entry undefined; for the packet, news, article and post, reading the ID below then
  // throws.
  const items = async (path: string) => (await read(path)).data.items;
  const [packet] = await items('/api/redpacket/history');
  const [eligible] = await items('/api/ugc/appeals/eligible');
  const [appeal] = await items('/api/ugc/appeals');
  const [news] = await items('/api/social/news');
  const [article] = await items('/api/social/news?kind=article');
  const [post] = await items(`/api/social/users/${maya}/posts`);
  const token = { ...VORNA_COIN, chainLabel: 'Harbor', balance: '12.5' };
  // `PenaltyNotice` wraps the eligible entry, while `AppealSubmit` takes that same entry as its
  // whole parameters.
  return {
    ChatSearch: { conversationID: `C2C${leo}` },
    ChatTransferTokenPicker: { peerUserId: leo },
    ChatRedPacketTokenPicker: { chatId: groupID, chatType: 'group' },
    MergerMessageDetail: { messageId: 'everything-17' },
    InviteToGroup: { groupID },
    GroupMembers: { groupID },
    GroupApplication: { groupID },
    GroupQRCode: { groupID },
    GroupAnnouncementDetail: { groupID },
    GroupAnnouncementEditor: { groupID },
    ContactListDetail: { type: 'new' },
    LegalWebView: { title: 'Terms', url: `${context.settings.webOrigin}/terms` },
    TokenDetail: {
      ...{ ...token, chainIndex: '31337', name: 'Vorna Test Coin', valueUsd: '12.50' },
      ...{ logoUrl: null, walletAddress: WALLET, explorerUrl: null },
    },
    TokenReceive: { walletAddress: WALLET },
    TransferFriendPicker: { ...token, fromAddress: WALLET },
    NftDetail: { chainId: '31337', contractAddress: contracts.postcards, tokenId: '1' },
    RedpacketDetail: { redpacketId: packet.redpacketId },
    PenaltyNotice: { eligible },
    AppealSubmit: eligible,
    AppealResult: { appeal },
    AccountAppeal: { appealToken: 'used' },
    NewsDetail: { id: news.id },
    ArticleDetail: { id: article.id },
    PostDetail: { id: post.id },
    DiscoverFollowList: { id: leo },
    ReplayPlayback: { replayId: 'night-train' },
  };
}
