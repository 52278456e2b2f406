import { cardFinder } from '@/chat/kinds/cards/cardKind';
import type { Room } from '@/chat/room.types';
import { logWalletFailure } from '@/wallet/core/payments/payments';
import { redpacketCard } from './cards/RedpacketChatMessageCard';
import { redpacketSettlement } from './cards/RedpacketSettlementNotificationCard';
import { followRedpacketNews } from './cards/redpacketNews';
import { redpacketTip } from './cards/RedpacketTipBar';
import { migrateLegacyRedpacketFunds } from './funding/pendingRedpacketFunds';
import { RedpacketOpenModal } from './opening/RedpacketOpenModal';
import { followCards } from './scanner/followCards';
import { redpacketScreens } from './screens';
import { redpacketTool } from './sending/redpacketTool';

export const redpacket: Room = {
  screens: redpacketScreens,
  cards: {
    redpacket: cardFinder(redpacketCard),
    redpacketTip: cardFinder(redpacketTip),
    redpacketSettlement: cardFinder(redpacketSettlement),
  },
  tools: [redpacketTool],
  layers: [RedpacketOpenModal],
  whileSignedIn: [
    followRedpacketNews,
    followCards,
    () => void migrateLegacyRedpacketFunds().catch(logWalletFailure('taking a red packet over')),
  ],
};
