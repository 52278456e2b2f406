import { cardFinder } from '@/chat/kinds/cards/cardKind';
import type { Room } from '@/chat/room.types';
import { warn } from '@/wallet/core/payments/payments';
import { redpacketCard } from './cards/RedpacketCard';
import { redpacketSettlement } from './cards/RedpacketSettlementCard';
import { followRedpacketNews } from './cards/redpacketNews';
import { redpacketTip } from './cards/redpacketTip';
import { takeOverFundings } from './funding/fundings';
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
  whileSignedIn: [
    followRedpacketNews,
    () => void takeOverFundings().catch(warn('taking a red packet over')),
  ],
};
