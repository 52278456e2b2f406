import type { Tour } from './tour';

/** Brings the app to what the picture shows, from the list of chats on. */
export type Stop = (tour: Tour) => Promise<unknown>;

/**
 * What a picture is taken of, beside every page that opens without parameters: those come by
 * themselves. A new screen is one line.
 */
export const stops: Record<string, Stop> = {
  chats: async () => {},
  'chats swiped': (tour) => tour.drag('Leo Tanaka', -160),
  'new chat': (tour) => tour.tap('chatList.newChat'),
  'new group people': (tour) => tour.tap('chatList.newChat', 'Conversation.NEW_GROUP'),
  'language sheet': async (tour) => {
    await tour.open('GeneralSettings');
    await tour.tap('settings.language');
  },
  contacts: (tour) => tour.tap('tabs.contacts'),
  'friend requests': (tour) => tour.open('ContactListDetail', { type: 'new' }),
  'blocked people': (tour) => tour.open('ContactListDetail', { type: 'blocked' }),
  'joined groups': (tour) => tour.open('ContactListDetail', { type: 'group' }),
  contact: async (tour) => {
    await tour.tap('tabs.contacts');
    await tour.openChat('Leo Tanaka');
  },
  me: (tour) => tour.tap('tabs.profile'),
  'my profile': async (tour) => {
    await tour.tap('tabs.profile');
    await tour.openChat('Maya Lindqvist');
  },
  'my QR code': (tour) => tour.open('MyQRCode'),
  settings: (tour) => tour.open('AllSettings'),
  privacy: (tour) => tour.open('PrivacySettings'),
  about: (tour) => tour.open('AboutUs'),
  gallery: (tour) => tour.open('Gallery'),
  'every kind of message': (tour) => tour.openChat('Amara Okafor'),
  'emoji panel': async (tour) => {
    await tour.openChat('Leo Tanaka');
    await tour.tap('composer.emoji');
  },
  'chat card': async (tour) => {
    await tour.openChat('Leo Tanaka');
    await tour.tap('userProfile.details');
  },
  'chat offline': async (tour) => {
    await tour.openChat('Leo Tanaka');
    await tour.phone.context().setOffline(true);
    await tour.phone.waitForTimeout(2500);
  },
  chat: (tour) => tour.openChat('Leo Tanaka'),
  group: (tour) => tour.openChat('Saturday hikers 🥾'),
  'group details': async (tour) => {
    await tour.openChat('Saturday hikers 🥾');
    await tour.tap('ChatSetting.GROUP_DETAILS');
  },
  wallet: (tour) => tour.open('MyWallet'),
  'wallet networks': (tour) => tour.open('WalletNetworkPicker'),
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
  'wallet history': (tour) => tour.open('WalletTransactionHistory'),
  'wallet more': (tour) => tour.open('WalletMore'),
  'wallet manage': (tour) => tour.open('WalletTokenManage'),
  'wallet hidden': (tour) => tour.open('WalletHiddenTokens'),
  'wallet import': (tour) => tour.open('WalletImportCustomNetwork'),
  'wallet send': (tour) => tour.open('WalletSendTokenPicker'),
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
  'wallet assets': (tour) => tour.open('MyAssets'),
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
};
