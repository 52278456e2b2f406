import type { Room } from '@/chat/room.types';
import { endRunningCall } from './callOverlay';
import { takeNotificationActions } from './ringing/notificationActions';
import { listenForCalls } from './signals/callSignals';
import { CallPicker } from './starting/CallPicker';
import { callTool } from './starting/callTool';

export const calls: Room = {
  tools: [callTool],
  layers: [CallPicker],
  whileSignedIn: [listenForCalls, takeNotificationActions],
  // The other one learns of it while the session can still tell them.
  atSignOut: { callKit: async () => endRunningCall },
};
