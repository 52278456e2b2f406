import { chatKitTexts } from '@/foundation/i18n/chatKitTexts';
import { aiAssistantTexts } from './aiAssistant';
import { appealsTexts } from './appeals';
import { callsTexts } from './calls';
import { chatTexts } from './chat';
import { chatFilesTexts } from './chatFiles';
import { chatPreviewTexts } from './chatPreview';
import { commonTexts } from './common';
import { composerTexts } from './composer';
import { failuresTexts } from './failures';
import { friendshipTexts } from './friendship';
import { discoverTexts } from './discover';
import { emojiTexts } from './emoji';
import { forwardTexts } from './forward';
import { groupsTexts } from './groups';
import { liveTexts } from './live';
import { loginTexts } from './login';
import { messageActionsTexts } from './messageActions';
import { messageListTexts } from './messageList';
import { messageKindsTexts } from './messageKinds';
import { moderationNoticesTexts } from './moderationNotices';
import { peopleTexts } from './people';
import { privacyTexts } from './privacy';
import { profileTexts } from './profile';
import { qrTexts } from './qr';
import { redpacketTexts } from './redpacket';
import { redpacketCardTexts } from './redpacketCards';
import { reportsTexts } from './reports';
import { seatedLiveTexts } from './seatedLive';
import { settingsTexts } from './settings';
import { tasksTexts } from './tasks';
import { tasksHomeTexts } from './tasksHome';
import { tasksInvitesTexts } from './tasksInvites';
import { tasksRewardsTexts } from './tasksRewards';
import { walletTexts } from './wallet';
import { walletErrorsTexts, walletStepsTexts } from './walletErrors';

/** Every text of the app. A new group is a file of its own, added here. */
export const allTexts = {
  ...commonTexts,
  ...loginTexts,
  ...settingsTexts,
  ...chatTexts,
  ...chatFilesTexts,
  ...chatPreviewTexts,
  ...aiAssistantTexts,
  ...appealsTexts,
  ...callsTexts,
  ...composerTexts,
  ...discoverTexts,
  ...emojiTexts,
  ...forwardTexts,
  ...friendshipTexts,
  ...groupsTexts,
  ...liveTexts,
  ...seatedLiveTexts,
  ...messageActionsTexts,
  ...messageListTexts,
  ...messageKindsTexts,
  ...moderationNoticesTexts,
  ...peopleTexts,
  ...privacyTexts,
  ...profileTexts,
  ...qrTexts,
  ...redpacketTexts,
  ...redpacketCardTexts,
  ...reportsTexts,
  ...tasksTexts,
  ...tasksHomeTexts,
  ...tasksInvitesTexts,
  ...tasksRewardsTexts,
  ...walletTexts,
  ...walletErrorsTexts,
  ...walletStepsTexts,
  ...failuresTexts,
  ...chatKitTexts,
};
