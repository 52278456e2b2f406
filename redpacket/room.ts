import { cardFinder } from '@/chat/kinds/cards/cardKind';
import type { Room } from '@/chat/room.types';
import { redpacketCard } from './cards/RedpacketCard';
import { redpacketSettlement } from './cards/RedpacketSettlementCard';
import { followRedpacketNews } from './cards/redpacketNews';
import { redpacketTip } from './cards/redpacketTip';
import { finishBeforeTransfers, finishLatePayments } from './funding/finishLatePayments';
import { RedpacketEnvelope } from './opening/RedpacketEnvelope';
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
  layers: [RedpacketEnvelope],
  whileSignedIn: [followRedpacketNews, finishLatePayments, finishBeforeTransfers],
};
