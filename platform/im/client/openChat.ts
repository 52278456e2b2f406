import { serviceAddress } from '@/platform/config/serviceAddress';
import { onForeground } from '@/platform/device/appState';
import { isOffline, onNetworkChange } from '@/platform/device/network';
import { createOpenChat } from './createOpenChat';
import { uploadFile } from './upload';

/** The line from this device to the chat service of this build. */
export const openChat = createOpenChat({
  address: serviceAddress,
  WebSocket,
  uploadFile,
  onWake: onForeground,
  isOffline,
  onNetworkChange,
});
