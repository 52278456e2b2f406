import type { Room } from '@/chat/room.types';
import { followCallKit } from './callKit/followCallKit';
import { endRunningCall } from './callOverlay';
import { handleCallNotificationActions } from './ringing/notificationActions';
import { installLiveKitCallSignalListener } from './signals/callSignals';
import { CallPicker } from './starting/CallPicker';
import { callTool } from './starting/callTool';

export const calls: Room = {
  tools: [callTool],
  layers: [CallPicker],
  fromSignIn: [installLiveKitCallSignalListener, followCallKit, handleCallNotificationActions],
  // Hangs up before the session ends, so that the other person is told.
  atSignOut: { callKit: async () => endRunningCall },
};
