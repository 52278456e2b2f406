import type { Room } from '@/chat/room.types';
import { registerPenaltyLookup } from '@/foundation/session/accountDenied';
import { lookUpPenalty } from './account/lookUpPenalty';
import { moderationScreens } from './screens';

registerPenaltyLookup(lookUpPenalty);

export const moderation: Room = { screens: moderationScreens };
