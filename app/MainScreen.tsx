import { useEffect } from 'react';
import { openAhead } from '@/foundation/navigation/whenOpened';
import { runAutoUpdateCheck } from '@/settings/appUpdate';
import { RedpacketEnvelope } from '@/redpacket/opening/RedpacketEnvelope';
import { ConversationCreate } from '@/social/newChat/ConversationCreate';
import { ProfileLayer } from '@/social/profile/ProfileLayer';
import { ForegroundMessageToneBridge } from './bridges/ForegroundMessageToneBridge';
import { FriendGreetingBridge } from './bridges/FriendGreetingBridge';
import { LatePaymentBridge } from './bridges/LatePaymentBridge';
import { TencentPushBridge } from './bridges/TencentPushBridge';
import { WalletReceiptBridge } from './bridges/WalletReceiptBridge';
import { MainTabs } from './navigation/MainTabs';

/** The first list has been drawn and read by then. */
const SETTLED_MS = 4000;

/** What a signed-in user lives in, and the services that run for as long as they are signed in. */
export function MainScreen() {
  useEffect(() => void runAutoUpdateCheck(), []);
  useEffect(() => {
    const timer = setTimeout(() => void openAhead(), SETTLED_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <>
      <TencentPushBridge />
      <ForegroundMessageToneBridge />
      <FriendGreetingBridge />
      <LatePaymentBridge />
      <WalletReceiptBridge />
      <MainTabs />
      <ConversationCreate />
      <ProfileLayer />
      <RedpacketEnvelope />
    </>
  );
}
