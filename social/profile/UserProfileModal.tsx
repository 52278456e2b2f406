import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import {
  closeUserProfile,
  useUserProfileTarget,
  type UserProfileTarget,
} from '@/foundation/people/profileLayer';
import { useAuth } from '@/foundation/session/AuthProvider';
import { AppModal } from '@/foundation/ui/layers/AppModal';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { OwnProfile } from './own/OwnProfile';
import { ChatCard, type ChatCardTab } from './views/ChatCard';
import { ContactPage } from './views/ContactPage';
import { ContactSettings } from './views/ContactSettings';
import { MemberCard } from './views/MemberCard';

type View = 'own' | 'member' | 'card' | 'page' | 'settings';

function viewOf(target: UserProfileTarget, me: string | undefined): View {
  if (target.userID === me) return 'own';
  if (target.groupID) return 'member';
  if (target.openContactSettings) return 'settings';
  return target.chatProfileCard || target.scanPreview ? 'card' : 'page';
}

const FULL_SCREEN: readonly View[] = ['page', 'settings'];

/** Shows one person above every screen: as a sheet where they were met, as a page from the contacts. */
export function UserProfileModal({ host = 'modal' }: { host?: 'modal' | 'member-list' }) {
  const { auth } = useAuth();
  const wanted = useUserProfileTarget();
  // Closes the profile at the sign-out, so that the next user doesn't see it.
  useEffect(() => closeUserProfile, []);
  const isHere = (wanted?.presentationHost ?? 'modal') === host;
  const target = auth && isHere ? wanted : null;
  const view = target && viewOf(target, auth?.im.userId);
  const [tab, setTab] = useState<ChatCardTab>('profile');
  if (view === null && tab !== 'profile') setTab('profile');
  const isFull = view !== null && FULL_SCREEN.includes(view);
  return (
    <>
      <Sheet visible={view !== null && !isFull} onClose={closeUserProfile}>
        <ScrollView contentContainerStyle={styles.sheet} showsVerticalScrollIndicator={false}>
          {target && view === 'own' && <OwnProfile target={target} />}
          {target?.groupID && view === 'member' && (
            <MemberCard key={target.userID} target={target} groupID={target.groupID} />
          )}
          {target && view === 'card' && (
            <ChatCard key={target.userID} target={target} tab={tab} onChangeTab={setTab} />
          )}
        </ScrollView>
      </Sheet>
      <AppModal visible={isFull} onRequestClose={closeUserProfile}>
        {target && view === 'page' && <ContactPage key={target.userID} target={target} />}
        {target && view === 'settings' && <ContactSettings key={target.userID} target={target} />}
      </AppModal>
    </>
  );
}

const styles = StyleSheet.create({ sheet: { gap: 12 } });
