import type { NavigatorScreenParams, RouteProp } from '@react-navigation/native';
import type { ComponentType } from 'react';
import { hasDeveloperPages } from '@/foundation/config/appConfig';
import type { SocialPost } from '@/foundation/api/social/posts.types';
import type { EligibleViolation, UgcAppeal } from '@/foundation/api/appeals.types';
import type { ChatPaymentToken, NftRef, TokenBalanceRow } from '@/foundation/api/wallet/tokens';

type Stack = 'root' | 'chatTab' | 'chat' | 'contacts' | 'profile';

interface RouteDeclaration {
  /** The stacks in which the page can open; a chat's pages lie in the tab and above it. */
  in: readonly Stack[];
  comes?: 'fromRight' | 'fromBelow';
  /** Covers the whole screen. */
  isFull?: boolean;
  /** Shows only while developing. */
  isForDevelopers?: boolean;
  params?: unknown;
}

/** An entry in a list of news, with the data from the list, which its page shows until the whole is loaded. */
interface NewsLink {
  id: string;
  preview?: Record<'title' | 'sourceName' | 'publishedAt' | 'category', string> & {
    summary: string | null;
  };
}
/** A message knows only which penalty it tells of. */
type AppealedCase = Pick<EligibleViolation, 'violationId'> & Partial<EligibleViolation>;

/** The parameters of a route; only their type is kept. */
const given = <Params>() => undefined as Params;

const CHAT = ['chatTab', 'chat'] as const;

/** All pages of the app: the navigator in which each opens, its animation and its parameters. */
export const routes = {
  Splash: { in: ['root'] },
  Login: { in: ['root'], params: given<{ fromLogout?: boolean } | undefined>() },

  ConversationList: { in: ['chatTab'] },
  // The chat that is open is the chat engine's current conversation.
  Chat: { in: ['chat'] },
  ChatSetting: { in: CHAT },
  ChatSearch: { in: CHAT, params: given<{ conversationID: string }>() },
  ChatTransferTokenPicker: { in: CHAT, params: given<{ peerUserId: string }>() },
  ChatRedPacketTokenPicker: {
    in: CHAT,
    params: given<{ chatId: string; chatType: 'group' | 'c2c' }>(),
  },
  MergerMessageDetail: { in: CHAT, params: given<{ messageId: string }>() },
  InviteToGroup: { in: CHAT, params: given<{ groupID: string }>() },
  GroupMembers: { in: CHAT, params: given<{ groupID: string; choosesOwner?: boolean }>() },
  GroupApplication: { in: CHAT, params: given<{ groupID: string }>() },
  GroupQRCode: { in: CHAT, params: given<{ groupID: string; name?: string; avatar?: string }>() },
  GroupAnnouncementDetail: { in: CHAT, params: given<{ groupID: string }>() },
  GroupAnnouncementEditor: { in: CHAT, params: given<{ groupID: string }>() },
  SearchJoinGroup: {
    in: CHAT,
    params: given<{ groupId?: string; fromQr?: boolean } | undefined>(),
  },

  ContactsHome: { in: ['contacts'] },
  ContactListDetail: {
    in: ['root'],
    comes: 'fromRight',
    params: given<{ type: 'new' | 'group' | 'blocked' | 'friends' }>(),
  },
  ScanQR: {
    in: ['root'],
    comes: 'fromBelow',
    params: given<{ walletAddressMode?: boolean } | undefined>(),
  },
  MyQRCode: { in: ['profile'] },

  ProfileHome: { in: ['profile'] },
  PrivacySettings: { in: ['profile'] },
  MessageNotification: { in: ['profile'] },
  AllSettings: { in: ['profile'] },
  StorageSettings: { in: ['profile'] },
  AccountSettings: { in: ['profile'] },
  GeneralSettings: { in: ['profile'] },
  ThemeMode: { in: ['profile'] },
  AboutUs: { in: ['profile'] },
  LegalWebView: { in: ['root', 'profile'], params: given<{ title: string; url: string }>() },

  MyWallet: { in: ['profile'] },
  MyAssets: { in: ['profile'] },
  TokenDetail: { in: ['profile'], params: given<TokenBalanceRow>() },
  TokenReceive: {
    in: ['profile'],
    params: given<{ walletAddress: string; chainLabel?: string; symbol?: string }>(),
  },
  WalletTransactionHistory: {
    in: ['root', 'chatTab', 'chat', 'profile'],
    params: given<
      { chainId?: string; tokenAddress?: string; symbol?: string; chainLabel?: string } | undefined
    >(),
  },
  WalletSendTokenPicker: { in: ['profile'] },
  WalletMore: { in: ['profile'] },
  WalletHiddenTokens: { in: ['profile'] },
  WalletTokenManage: { in: ['profile'] },
  WalletNetworkPicker: { in: ['profile'] },
  WalletImportCustomNetwork: { in: ['profile'] },
  TransferFriendPicker: { in: ['profile'], params: given<ChatPaymentToken>() },
  NftDetail: { in: ['profile'], params: given<NftRef & { chainLabel?: string }>() },
  RedpacketHistory: { in: ['chatTab', 'chat', 'profile'] },
  RedpacketDetail: {
    in: ['chatTab', 'chat', 'profile'],
    params: given<{
      redpacketId: string;
      /** The group that it was given to. */
      groupId?: string;
      /** Who gave it, as its chat has it: some services don't say. */
      senderId?: string;
      /** The user's share as they have just won it: the service may list it a moment later. */
      claimResult?: { amount: string; symbol: string; status: 'success' | 'pending' };
    }>(),
  },

  TaskCenter: { in: ['profile'] },
  TaskOpenChest: { in: ['profile'] },
  TaskInvite: { in: ['profile'] },
  TaskRewards: { in: ['profile'] },
  TaskRewardsLedger: { in: ['profile'] },
  TaskSettlement: { in: ['profile'] },
  TaskLottery: { in: ['profile'] },

  AiAssistant: {
    in: ['root'],
    comes: 'fromRight',
    params: given<{ draftPrompt?: string } | undefined>(),
  },
  AiAssistantHistory: { in: ['root'], comes: 'fromRight' },

  HelpFeedback: { in: ['root'] },
  NotificationCenter: { in: ['root'] },
  PenaltyNotice: { in: ['root'], params: given<{ eligible: EligibleViolation }>() },
  AppealSubmit: { in: ['root'], params: given<AppealedCase>() },
  AppealResult: { in: ['root'], params: given<{ appeal: UgcAppeal; from?: 'records' }>() },
  AccountAppeal: { in: ['root'], params: given<{ appealToken: string }>() },
  ViolationRecords: { in: ['root'] },
  CustomerService: { in: ['root'] },
  ReportRestricted: { in: ['root'] },

  DiscoverSearch: { in: ['root'], comes: 'fromRight' },
  DiscoverNotifications: { in: ['root'], comes: 'fromRight' },
  NewsDetail: { in: ['root'], comes: 'fromRight', params: given<NewsLink>() },
  ArticleDetail: { in: ['root'], comes: 'fromRight', params: given<NewsLink>() },
  // The user's own profile without an id. Name and picture show until the person's record is loaded.
  DiscoverProfile: {
    in: ['root'],
    comes: 'fromRight',
    params: given<{ id: string; name?: string | null; profileImage?: string | null } | undefined>(),
  },
  PostDetail: { in: ['root'], comes: 'fromRight', params: given<{ id: string }>() },
  ComposePost: {
    in: ['root'],
    comes: 'fromBelow',
    params: given<{ repostOf?: SocialPost } | undefined>(),
  },
  DiscoverFollowList: {
    in: ['root'],
    comes: 'fromRight',
    params: given<{ id: string; tab?: 'following' | 'followers' }>(),
  },

  LiveKitLive: {
    in: ['root'],
    comes: 'fromBelow',
    isFull: true,
    params: given<{ mode?: 'host' | 'viewer'; liveId?: string } | undefined>(),
  },
  ReplayPlayback: {
    in: ['root', 'profile'],
    comes: 'fromRight',
    params: given<{
      replayId: string;
      // Shown until the replay has loaded.
      title?: string;
      playUrl?: string;
      durationSec?: number | null;
      playCount?: number | null;
      liveDate?: string;
      expireAt?: string | number | null;
      status?: 'ready' | 'processing' | 'failed' | 'removed' | 'expired';
      isOwner?: boolean;
    }>(),
  },
  ReplayManage: { in: ['root', 'profile'], comes: 'fromRight' },

  Gallery: { in: ['root'], isForDevelopers: true },
  PlainChats: { in: ['root'], isForDevelopers: true },
} satisfies Record<string, RouteDeclaration>;

type Routes = typeof routes;
export type RouteName = keyof Routes;

type ParamsOf<Name extends RouteName> = Routes[Name] extends { params: infer Params }
  ? Params
  : undefined;

type AllParams = { [Name in RouteName]: ParamsOf<Name> };

/** Routes that need no parameters. */
export type PlainRouteName = {
  [Name in RouteName]: undefined extends AllParams[Name] ? Name : never;
}[RouteName];

type RoutesOf<Where extends Stack> = {
  [Name in RouteName as Where extends Routes[Name]['in'][number] ? Name : never]: ParamsOf<Name>;
};

export type ChatTabRoutes = RoutesOf<'chatTab'>;
export type ChatOverlayRoutes = RoutesOf<'chat'>;
export type ContactsRoutes = RoutesOf<'contacts'>;
export type ProfileRoutes = RoutesOf<'profile'>;

export type MainTabRoutes = {
  ChatTab: NavigatorScreenParams<ChatTabRoutes>;
  ContactsTab: NavigatorScreenParams<ContactsRoutes>;
  DiscoverTab: undefined;
  LiveTab: { liveSessionActive?: boolean; isWhole?: boolean } | undefined;
  ProfileTab: NavigatorScreenParams<ProfileRoutes>;
};

/** Every route of the root stack with its parameters. */
export type RootStackParamList = RoutesOf<'root'> & {
  Main: NavigatorScreenParams<MainTabRoutes> | undefined;
  ChatOverlay: NavigatorScreenParams<ChatOverlayRoutes> | undefined;
};

/** The props of a page. */
export interface ScreenProps<Name extends RouteName> {
  route: RouteProp<AllParams, Name>;
}

/** The pages of a room by their routes. The compiler refuses unknown names and missing parameters. */
export type Screens = { readonly [Name in RouteName]?: ComponentType<ScreenProps<Name>> };

/** The routes of a stack in the order of their declaration. */
export const routesOf = <Where extends Stack>(stack: Where): (keyof RoutesOf<Where>)[] =>
  (Object.keys(routes) as RouteName[]).filter((name) => {
    const { in: stacks, isForDevelopers }: RouteDeclaration = routes[name];
    return stacks.includes(stack) && (!isForDevelopers || hasDeveloperPages());
  }) as (keyof RoutesOf<Where>)[];

type EveryRoute = RootStackParamList & Omit<AllParams, keyof RootStackParamList>;

declare global {
  namespace ReactNavigation {
    // `useNavigation()` without a type reaches every route that a screen can ask its stacks for.
    // eslint-disable-next-line @typescript-eslint/no-empty-object-type
    interface RootParamList extends EveryRoute {}
  }
}
