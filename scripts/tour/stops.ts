import type { PlainRouteName } from '@/foundation/navigation/routes';
import { button, openChat } from '@/tests/journeys/steps';
import { LONG_GROUP, LONG_NAME as LONG, makeMayaRich } from './fillWorld';
import { HIKERS, type Tour } from './tour';

const LIVE = 'Evening by the harbour';

/** Leads the app from the list of chats to the screen of the picture. */
export type Stop = (tour: Tour) => Promise<unknown>;

/** These pages are tabs, need a chat or have more to show than they do when merely opened. */
type PageWithOwnStop =
  | 'Splash'
  | 'Login'
  | 'ConversationList'
  | 'Chat'
  | 'ChatSetting'
  | 'ContactsHome'
  | 'ProfileHome'
  | 'MyAssets'
  | 'LiveKitLive';

/** Every other page that opens without parameters; the compiler asks for the name of a new one. */
const pages: Record<Exclude<PlainRouteName, PageWithOwnStop>, string> = {
  GeneralSettings: 'general',
  ThemeMode: 'appearance',
  StorageSettings: 'storage',
  AllSettings: 'settings',
  AccountSettings: 'account',
  MessageNotification: 'notifications',
  PrivacySettings: 'privacy',
  AboutUs: 'about',
  MyQRCode: 'my QR code',
  ScanQR: 'scan a code',
  SearchJoinGroup: 'join a group',
  ComposePost: 'new post',
  DiscoverProfile: 'my posts',
  DiscoverSearch: 'moments search',
  DiscoverNotifications: 'moments notifications',
  AiAssistant: 'assistant',
  AiAssistantHistory: 'assistant history',
  RedpacketHistory: 'red packets',
  MyWallet: 'wallet',
  WalletNetworkPicker: 'wallet networks',
  WalletTransactionHistory: 'wallet history',
  WalletMore: 'wallet more',
  WalletTokenManage: 'wallet manage',
  WalletHiddenTokens: 'wallet hidden',
  WalletImportCustomNetwork: 'wallet import',
  WalletSendTokenPicker: 'wallet send',
  TaskCenter: 'task center',
  TaskOpenChest: 'task chest',
  TaskInvite: 'task invite',
  TaskRewards: 'task rewards',
  TaskRewardsLedger: 'task ledger',
  TaskSettlement: 'task settlement',
  TaskLottery: 'task lottery',
  HelpFeedback: 'help',
  NotificationCenter: 'penalty notices',
  ViolationRecords: 'penalty records',
  CustomerService: 'support',
  ReportRestricted: 'report refused',
  ReplayManage: 'my replays',
  Gallery: 'gallery',
  PlainChats: 'gallery chats',
};

/** The screens that are photographed, by name. */
export const stops: Record<string, Stop> = {
  ...Object.fromEntries(
    Object.entries(pages).map(([page, name]): [string, Stop] => [
      name,
      (tour) => tour.open(page as PlainRouteName),
    ]),
  ),
  chats: async () => {},
  'chats swiped': (tour) => tour.drag('Leo Tanaka', -160),
  'chats end': (tour) => tour.scroll(),
  'chats offline': (tour) => tour.goOffline(),
  'new chat': (tour) => tour.tap('chatList.newChat'),
  'new group people': async (tour) => {
    await tour.tap('chatList.newChat', 'Conversation.NEW_GROUP');
    for (const name of ['Tom Becker', 'Amara Okafor', LONG]) await tour.find(name).click();
  },
  'new group name': async (tour) => {
    await stops['new group people']?.(tour);
    await tour.tap('Conversation.NEXT');
  },
  'new group type': async (tour) => {
    await stops['new group name']?.(tour);
    await tour.tap('Conversation.GROUP_TYPE');
  },
  'chat long name': (tour) => tour.openChat(LONG),
  'language sheet': async (tour) => {
    await tour.open('GeneralSettings');
    await tour.tap('settings.language');
  },
  contacts: (tour) => tour.tap('tabs.contacts'),
  'friend requests': (tour) => tour.open('ContactListDetail', { type: 'new' }),
  'blocked people': (tour) => tour.open('ContactListDetail', { type: 'blocked' }),
  'friends to write to': (tour) => tour.open('ContactListDetail', { type: 'friends' }),
  'joined groups': (tour) => tour.open('ContactListDetail', { type: 'group' }),
  contact: async (tour) => {
    await tour.tap('tabs.contacts');
    await tour.openChat('Leo Tanaka');
  },
  moments: (tour) => tour.tap('tabs.discover'),
  'moments further down': async (tour) => {
    await tour.tap('tabs.discover');
    await tour.scroll(2400);
  },
  'moments news': (tour) => tour.tap('tabs.discover', 'discover.news'),
  'moments articles': (tour) => tour.tap('tabs.discover', 'discover.articles'),
  post: async (tour) => {
    await tour.open('DiscoverProfile');
    await tour.find('Note to self: the red scarf is at Leo’s.').click();
  },
  'post comments': async (tour) => {
    await tour.open('DiscoverProfile');
    await tour.phone
      .getByText(/^The harbour before anybody/)
      .filter({ visible: true })
      .last()
      .click();
  },
  article: async (tour) => {
    await stops['moments articles']?.(tour);
    await tour.phone.getByText(tour.textOf('discover.featured')).first().click();
    await tour.phone.waitForTimeout(1000);
  },
  'people followed': async (tour) => {
    await tour.open('DiscoverProfile');
    await tour.tap('discover.following');
  },
  me: (tour) => tour.tap('tabs.profile'),
  'my profile': async (tour) => {
    await tour.tap('tabs.profile');
    await tour.openChat('Maya Lindqvist');
  },
  'edit profile': async (tour) => {
    await stops['my profile']?.(tour);
    await tour.tap('userProfile.editProfile');
  },
  regions: async (tour) => {
    await stops['edit profile']?.(tour);
    await tour.tap('userProfile.region');
  },
  'privacy choice': async (tour) => {
    await tour.open('PrivacySettings');
    await tour.find(tour.textOf('privacy.whoCanMessage.title')).click();
  },
  'assistant answer': async (tour) => {
    await tour.open('AiAssistant');
    const { phone } = tour;
    await phone.getByPlaceholder(tour.textOf('aiAssistant.helpPlaceholder')).fill('What is gas?');
    await phone.keyboard.press('Enter');
    await tour.find(tour.textOf('aiAssistant.regenerate')).waitFor();
  },
  'assistant edit': async (tour) => {
    await tour.open('AiAssistant');
    await tour.tap('aiAssistant.edit');
  },
  'assistant share': async (tour) => {
    await tour.open('AiAssistant');
    await tour.tap('aiAssistant.share');
  },
  'assistant history menu': async (tour) => {
    await tour.open('AiAssistantHistory');
    await tour.tap('aiAssistant.historyMenu');
  },
  'gallery rows': async (tour) => {
    await tour.open('Gallery');
    await tour.scroll(700);
  },
  'gallery fields': async (tour) => {
    await tour.open('Gallery');
    await tour.scroll(1400);
  },
  'gallery end': async (tour) => {
    await tour.open('Gallery');
    await tour.scroll();
  },
  'gallery sheet': async (tour) => {
    await tour.open('Gallery');
    await tour.find('Sheet').click();
  },
  'gallery alert on sheet': async (tour) => {
    await stops['gallery sheet']?.(tour);
    await tour.phone.waitForTimeout(500);
    await tour.phone.locator('[data-layer=open]').getByRole('button').nth(-2).click();
  },
  'every kind of message': (tour) => tour.openChat('Amara Okafor'),
  'every kind, earlier': async (tour) => {
    await tour.openChat('Amara Okafor');
    await tour.scroll(-680);
  },
  'every kind, before that': async (tour) => {
    await tour.openChat('Amara Okafor');
    await tour.scroll(-1360);
  },
  'every kind, first': async (tour) => {
    await tour.openChat('Amara Okafor');
    await tour.scroll(-9000);
  },
  'forwarded messages': async (tour) => {
    await tour.openChat('Amara Okafor');
    await tour.scroll(-600);
    await tour.find('Chat history of Maya Lindqvist and Leo Tanaka').click();
  },
  "Vorna's notices": (tour) => tour.openChat('Vorna'),
  "Vorna's first notices": async (tour) => {
    await tour.openChat('Vorna');
    await tour.scroll(-9000);
  },
  'emoji panel': async (tour) => {
    await tour.openChat('Leo Tanaka');
    await tour.tap('composer.emoji');
  },
  'chat card': async (tour) => {
    await tour.openChat('Leo Tanaka');
    await tour.tap('messageList.viewCard');
  },
  'chat offline': async (tour) => {
    await tour.openChat('Leo Tanaka');
    await tour.goOffline();
  },
  'chat tools': async (tour) => {
    await tour.openChat('Leo Tanaka');
    await tour.tap('composer.more');
  },
  'message menu': (tour) => tour.holdMessage(),
  'task items': async (tour) => {
    await tour.open('TaskCenter');
    await tour.tap('taskCenter.home.myItems');
  },
  'task center end': async (tour) => {
    await tour.open('TaskCenter');
    await tour.scroll();
  },
  'invite poster': async (tour) => {
    await tour.open('TaskInvite');
    await tour.tap('taskCenter.invite.invitePoster');
  },
  'payout wallet': async (tour) => {
    await tour.open('TaskSettlement');
    await tour.find(tour.textOf('taskCenter.settlement.payoutWallet')).click();
  },
  'picked messages': async (tour) => {
    await tour.holdMessage();
    await tour.tap('messageActions.select');
  },
  'forward to': async (tour) => {
    await tour.holdMessage();
    await tour.tap('Chat.MESSAGE_FORWARD');
  },
  'contact settings': async (tour) => {
    await tour.openChat('Leo Tanaka');
    await tour.tap('chatMore.contactSettings');
  },
  report: async (tour) => {
    await stops['contact settings']?.(tour);
    await tour.tap('chatMore.reportUser');
  },
  remark: async (tour) => {
    await stops['contact settings']?.(tour);
    await tour.tap('chatMore.remark');
  },
  'ask to block': async (tour) => {
    await stops['contact settings']?.(tour);
    await tour.tap('chatMore.blockFriend');
  },
  chat: (tour) => tour.openChat('Leo Tanaka'),
  group: (tour) => tour.openChat('Saturday hikers 🥾'),
  'group details': async (tour) => {
    await tour.openChat(HIKERS);
    await tour.tap('ChatSetting.GROUP_DETAILS');
  },
  'group details end': async (tour) => {
    await stops['group details']?.(tour);
    await tour.scroll();
  },
  'group members': async (tour) => {
    await stops['group details']?.(tour);
    await tour.tap('groupSetting.searchMembers');
  },
  'group invite': (tour) => tour.openGroup('InviteToGroup'),
  'group applications': (tour) => tour.openGroup('GroupApplication'),
  'group QR code': async (tour) => {
    await stops['group details']?.(tour);
    await tour.tap('groupSetting.groupQrCode');
  },
  'group notice': (tour) => tour.openGroup('GroupAnnouncementDetail'),
  'group notice editor': (tour) => tour.openGroup('GroupAnnouncementEditor'),
  'search a chat': async (tour) => {
    await stops['group details']?.(tour);
    await tour.tap('groupSetting.searchChatContent');
    await tour.phone.getByRole('searchbox').filter({ visible: true }).last().fill('the');
    await tour.phone.keyboard.press('Enter');
  },
  'red packet': async (tour) => {
    await stops['chat tools']?.(tour);
    await tour.tap('assets.redpacket.sendTitle');
  },
  'transfer in a chat': async (tour) => {
    await stops['chat tools']?.(tour);
    await tour.tap('assets.tokenTransfer');
  },
  'wallet history failed': async (tour) => {
    await tour.control('answers', { path: '/api/wallet/transactions', status: 500, times: 1 });
    await tour.open('WalletTransactionHistory');
    await tour.find(tour.textOf('loading.retry')).waitFor();
  },
  'wallet account': async (tour) => {
    await tour.open('MyWallet');
    await tour.find(tour.textOf('wallet.actionSend')).waitFor();
    await tour.phone.getByText(/ · 0x/).last().click();
  },
  'wallet add': async (tour) => {
    await tour.open('MyWallet');
    await tour.find(tour.textOf('wallet.actionSend')).waitFor();
    await tour.phone.getByText(/ · 0x/).last().click();
    await tour.tap('wallet.importWallet');
    await tour.phone.getByText('OKX Wallet').click();
  },
  'wallet token': async (tour) => {
    await tour.open('MyWallet');
    await tour.find('HBR').click();
  },
  'wallet receive': async (tour) => {
    await tour.open('MyWallet');
    await tour.find('HBR').waitFor();
    await tour.tap('wallet.actionReceive');
  },
  'wallet friend': async (tour) => {
    await tour.open('WalletSendTokenPicker');
    await tour.find('HBR').click();
  },
  'wallet transfer': async (tour) => {
    await tour.open('WalletSendTokenPicker');
    await tour.find('HBR').click();
    await tour.phone.waitForTimeout(500);
    await tour.find('Leo Tanaka').click();
    await tour.find(tour.textOf('assets.transferAmountLabel')).waitFor();
  },
  'wallet assets': async (tour) => {
    await tour.open('MyAssets');
    await tour.tap('assets.tabFungible');
  },
  'wallet nfts': async (tour) => {
    await tour.open('WalletNetworkPicker');
    await tour.find('Harbor').click();
    await tour.open('MyAssets');
    await tour.tap('assets.tabNft');
    await tour.phone.waitForTimeout(500);
  },
  'wallet nft': async (tour) => {
    await tour.open('MyAssets');
    await tour.tap('assets.tabNft');
    await tour.phone
      .getByText(/^Token ID /)
      .first()
      .click();
  },
  'penalty notice': async (tour) => {
    await tour.open('ViolationRecords');
    await tour.phone.getByText(/4711$/).click();
  },
  appeal: async (tour) => {
    await stops['penalty notice']?.(tour);
    await tour.tap('appeal.action.appeal');
  },
  'appeal answered': async (tour) => {
    await tour.open('ViolationRecords');
    await tour.phone.getByText(/(#|编号 )1$/).click();
  },
  lives: (tour) => tour.tap('tabs.live'),
  'go live': async (tour) => {
    await tour.tap('tabs.live', 'live.lobby.goLive');
    await tour.phone.waitForTimeout(1500);
  },
  'live host': async (tour) => {
    await stops['go live']?.(tour);
    await tour.tap('live.anchor.record', 'live.anchor.start');
    await tour.phone.waitForTimeout(2500);
  },
  'live management': async (tour) => {
    await stops['live host']?.(tour);
    await tour.tap('live.chrome.manage');
  },
  'live ended': async (tour) => {
    await stops['live host']?.(tour);
    await tour.tap('live.header.end');
    await tour.find(tour.textOf('live.ended.title')).waitFor();
  },
  replay: async (tour) => {
    await tour.open('ReplayPlayback', { replayId: 'night-train' });
    await tour.phone.waitForTimeout(1500);
  },
  'replay sharing': async (tour) => {
    await stops.replay?.(tour);
    await tour.tap('live.replay.shareReplay');
  },
  'replay expired': (tour) => tour.open('ReplayPlayback', { replayId: 'print-fair' }),
  'chats found': async (tour) => {
    await tour.phone.getByRole('searchbox').filter({ visible: true }).first().fill('lighthouse');
    await tour.phone.waitForTimeout(1500);
  },
  'long group': (tour) => tour.openChat(LONG_GROUP),
  'long group details': async (tour) => {
    await tour.openChat(LONG_GROUP);
    await tour.tap('ChatSetting.GROUP_DETAILS');
  },
  'long card': async (tour) => {
    await tour.openChat(LONG);
    await tour.tap('messageList.viewCard');
  },
  'red packet waits': (tour) => tour.openChat('Leo Tanaka'),
  'red packet to open': async (tour) => {
    await tour.openChat('Leo Tanaka');
    await tour.phone
      .getByRole('button', { name: /^For the frame/ })
      .last()
      .click();
    await tour.phone.waitForTimeout(800);
  },
  'red packets of a group': (tour) => tour.openChat('Flat 3B'),
  'red packet details': async (tour) => {
    await tour.openChat('Flat 3B');
    await tour.phone
      .getByRole('button', { name: /^Pizza/ })
      .last()
      .click();
    await tour.phone.waitForTimeout(1500);
  },
  'news entry': async (tour) => {
    await stops['moments news']?.(tour);
    await tour.phone
      .getByText(/^(Rain until Thursday|降雨持续)/)
      .first()
      .click();
    await tour.phone.waitForTimeout(1000);
  },
  "somebody's posts": (tour) => tour.open('DiscoverProfile', { id: tour.idOf('leo') }),
  repost: async (tour) => {
    await tour.tap('tabs.discover');
    await tour.phone
      .getByLabel(/^(Repost|转发)[,，]/)
      .first()
      .click();
    await tour.phone.waitForTimeout(800);
  },
  'post menu': async (tour) => {
    await tour.tap('tabs.discover');
    await tour.phone.getByLabel(tour.textOf('discover.moreActions')).first().click();
  },
  'moments offline': async (tour) => {
    await tour.phone.context().setOffline(true);
    await tour.open('DiscoverProfile', { id: tour.idOf('sofia') });
    await tour.phone.waitForTimeout(2500);
  },
  terms: async (tour) => {
    await tour.open('AboutUs');
    await tour.tap('settings.about.userAgreement');
    await tour.phone.waitForTimeout(1000);
  },
  'account appeal': async (tour) => {
    const { accounts, gate } = tour.world.services.context;
    const tom = accounts.byEmail('tom@vorna.local');
    await tour.control('accounts/tom_becker/penalty', { penalty: 'ban_30d', reason: 'spam' });
    await tour.open('AccountAppeal', { appealToken: tom && gate.appealTokens.issue(tom) });
  },
  'large payment': async (tour) => {
    const payment = { to: 'maya_lind', amount: '12345678901234567890', symbol: 'VORNACOIN' };
    await tour.control('notices/payment', payment);
    await tour.openChat('Vorna');
  },
  'large wallet': async (tour) => {
    await makeMayaRich(tour.world.services.context);
    await tour.open('MyWallet');
    await tour.phone.waitForTimeout(2500);
  },
  'large token': async (tour) => {
    await tour.open('MyWallet');
    await tour.find('VTC').click();
    await tour.phone.waitForTimeout(800);
  },
  'large sums to send': async (tour) => {
    await tour.open('WalletSendTokenPicker');
    await tour.find('VTC').waitFor();
  },
  'lives on air': async (tour) => {
    const leo = await tour.friend('Leo');
    await leo.getByRole('tab', { name: 'Live', exact: true }).click();
    await button(leo, 'Go Live').click();
    await leo.getByRole('textbox', { name: 'Live title' }).fill(LIVE);
    await button(leo, 'Start live').click();
    await tour.tap('tabs.live');
    await tour.find(LIVE).waitFor();
  },
  'live watched': async (tour) => {
    await tour.tap('tabs.live');
    await tour.phone.waitForTimeout(1000);
    await tour.phone.getByText(LIVE).filter({ visible: true }).last().click();
    await tour.phone.waitForTimeout(3000);
  },
  'somebody calls': async (tour) => {
    const wen = await tour.friend('陈文静');
    await openChat(wen, 'Maya Lindqvist');
    await button(wen, 'More').click();
    await button(wen, 'Call').click();
    await button(wen, 'Video call').click();
    await tour.phone.getByText(tour.textOf('call.invitesVideo')).first().waitFor();
  },
  // The call would ring on in the next stops.
  'calling somebody': async (tour) => {
    await button(await tour.friend('陈文静'), 'Cancel').click();
    await tour.phone.getByRole('alert').getByRole('button').first().click();
    await stops['chat card']?.(tour);
    await tour.tap('userProfile.voiceCall');
  },
};

const loginPage = ({ phone }: Tour) => phone.frameLocator('iframe');

/** The last stops, in this order: they end the session and begin with a new user. */
export const lastStops: Record<string, Stop> = {
  'signed out': async ({ control, phone }) => {
    await control('accounts/maya_lind/end', { kind: 'multipleDevice' });
    await phone.getByRole('alert').getByRole('button').first().waitFor();
  },
  'sign in': async (tour) => {
    await tour.phone.getByRole('alert').getByRole('button').first().click();
    await loginPage(tour).locator('#submit').waitFor();
  },
  'sign in fault': (tour) => loginPage(tour).locator('#submit').click(),
  'sign up fault': async (tour) => {
    const page = loginPage(tour);
    await page.locator('#switch-form').click();
    await page.locator('#name').fill('Nia');
    await page.locator('#email').fill('nia@example.com');
    await page.locator('#password').fill('short');
    await page.locator('#submit').click();
  },
  'invite code': async (tour) => {
    await loginPage(tour).locator('#password').fill('three-blue-boats');
    await loginPage(tour).locator('#submit').click();
    await tour.find(tour.textOf('taskCenter.invite.promptSkip')).waitFor();
  },
  'no chats': (tour) => tour.tap('taskCenter.invite.promptSkip'),
  'no contacts': (tour) => tour.open('ContactsHome'),
  'no requests': (tour) => tour.open('ContactListDetail', { type: 'new' }),
};
