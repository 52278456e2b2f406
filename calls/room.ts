import type { Room } from '@/chat/room.types';
import { endRunningCall } from './callOverlay';
import { handleCallNotificationActions } from './ringing/notificationActions';
import { installLiveKitCallSignalListener } from './signals/callSignals';
import { CallPicker } from './starting/CallPicker';
import { callTool } from './starting/callTool';

export const calls: Room = {
  tools: [callTool],
  layers: [CallPicker],
  whileSignedIn: [installLiveKitCallSignalListener, handleCallNotificationActions],
  // The other one learns of it while the session can still tell them.
  atSignOut: { callKit: async () => endRunningCall },
};
