import type { NavigatorScreenParams } from '@react-navigation/native';

// Aliases, since the navigator takes no interfaces.
type None = undefined;

/** Pages that a chat leads on to; they lie in the chat's own stack. */
type ChatFollowOnRoutes = {
  ChatSetting: None;
  ChatSearch: { conversationID?: string } | None;
  ChatTransferTokenPicker: object | None;
  ChatRedPacketTokenPicker: object | None;
  RedpacketDetail: { redpacketId: string };
  MergerMessageDetail: object | None;
  InviteToGroup: { groupID: string };
  GroupApplication: { groupID?: string } | None;
  GroupQRCode: { groupID: string; name?: string; avatar?: string };
  GroupAnnouncementDetail: { groupID: string };
  GroupAnnouncementEditor: { groupID: string };
  ScanQR: None;
  SearchJoinGroup: None;
};

export type ChatTabRoutes = ChatFollowOnRoutes & {
  ConversationList: None;
};

/** The chat that is open is the chat engine's current conversation. */
export type ChatOverlayRoutes = ChatFollowOnRoutes & {
  Chat: None;
};

export type ContactsRoutes = {
  ContactsHome: None;
  ScanQR: None;
};

export type ProfileRoutes = {
  ProfileHome: None;
  ReplayManage: None;
  ReplayPlayback: { replayId: string };
  TaskCenter: None;
  TaskOpenChest: None;
  TaskInvite: None;
  TaskRewards: None;
  TaskRewardsLedger: None;
  TaskSettlement: None;
  TaskLottery: None;
  MyWallet: None;
  RedpacketHistory: None;
  RedpacketDetail: { redpacketId: string };
  WalletTransactionHistory: object | None;
  MyAssets: None;
  TokenDetail: object | None;
  TokenReceive: object | None;
  WalletSendTokenPicker: None;
  WalletMore: None;
  WalletHiddenTokens: None;
  WalletTokenManage: None;
  WalletNetworkPicker: None;
  WalletImportCustomNetwork: object | None;
  TransferFriendPicker: object | None;
  ScanQR: None;
  NftDetail: object | None;
  MyQRCode: None;
  PrivacySettings: None;
  MessageNotification: None;
  AllSettings: None;
  StorageSettings: None;
  AccountSettings: None;
  GeneralSettings: None;
  ThemeMode: None;
  AboutUs: None;
  LegalWebView: { title: string; url: string };
};

export type MainTabRoutes = {
  ChatTab: NavigatorScreenParams<ChatTabRoutes>;
  ContactsTab: NavigatorScreenParams<ContactsRoutes>;
  DiscoverTab: None;
  LiveTab: { liveSessionActive?: boolean } | None;
  ProfileTab: NavigatorScreenParams<ProfileRoutes>;
};

/** Every route of the root stack with its parameters. */
export type RootStackParamList = {
  Splash: None;
  Login: { fromLogout?: boolean } | None;
  Main: NavigatorScreenParams<MainTabRoutes> | None;
  ContactListDetail: { type?: string } | None;
  ScanQR: None;
  ChatOverlay: NavigatorScreenParams<ChatOverlayRoutes> | None;
  AiAssistant: { draftPrompt?: string } | None;
  AiAssistantHistory: None;
  HelpFeedback: None;
  LegalWebView: { title: string; url: string };
  NotificationCenter: None;
  PenaltyNotice: object | None;
  AppealSubmit: object | None;
  AppealResult: object | None;
  AccountAppeal: { appealToken: string };
  ViolationRecords: None;
  CustomerService: None;
  ReportRestricted: None;
  DiscoverProfile: object | None;
  PostDetail: object | None;
  ComposePost: object | None;
  DiscoverFollowList: object | None;
  LiveKitLive: object | None;
  ReplayPlayback: { replayId: string };
  ReplayManage: None;
  /** Shows every shared part of the interface; only while developing. */
  Gallery: None;
};

type AllRoutes = RootStackParamList &
  Omit<ChatOverlayRoutes, keyof RootStackParamList> &
  Omit<ChatTabRoutes, keyof RootStackParamList | keyof ChatOverlayRoutes> &
  Omit<ProfileRoutes, keyof RootStackParamList | keyof ChatOverlayRoutes>;

declare global {
  namespace ReactNavigation {
    // `useNavigation()` without a type reaches every route that a screen can ask its stacks for.
    // eslint-disable-next-line @typescript-eslint/no-empty-object-type
    interface RootParamList extends AllRoutes {}
  }
}
