import { LegendList } from '@legendapp/list/react-native';
import { useState, type ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { PillTabs } from '@/foundation/ui/PillTabs';
import type { LiveUser } from '@/platform/liveRooms/records';
import { useCoGuestState } from '@/live/seated/stores/coGuestState';
import { UserInfoPanel } from '@/live/seated/panels/audience/UserInfoPanel';
import { ApplicantRow } from './ApplicantRow';
import { GuestRow } from './GuestRow';

export type CoGuestTab = 'requests' | 'connected';

export interface CoGuestPanelProps {
  visible: boolean;
  liveID: string;
  activeTab: CoGuestTab;
  onTab(tab: CoGuestTab): void;
  onClose(): void;
}

/** The host's list of requests for seats, and of the guests who have one. */
export function CoGuestPanel(props: CoGuestPanelProps) {
  const { visible, liveID, activeTab, onTab, onClose } = props;
  const [person, setPerson] = useState<LiveUser | null>(null);
  // The person's card closes with the list, and doesn't open with it again.
  if (!visible && person) setPerson(null);
  return (
    <>
      <Sheet visible={visible} isTall onClose={onClose}>
        <Guests liveID={liveID} tab={activeTab} onTab={onTab} onPerson={setPerson} />
      </Sheet>
      <UserInfoPanel
        visible={visible && person !== null}
        liveID={liveID}
        userInfo={person}
        isOwner
        onClose={() => setPerson(null)}
      />
    </>
  );
}

const OWNER = 0;

interface GuestsProps {
  liveID: string;
  tab: CoGuestTab;
  onTab(tab: CoGuestTab): void;
  onPerson(person: LiveUser): void;
}

function Guests({ liveID, tab, onTab, onPerson }: GuestsProps) {
  const t = useTexts();
  const { applicants, connected } = useCoGuestState(liveID);
  const guests = connected.filter(({ role }) => role !== OWNER);
  const counted = (label: string, { length }: readonly unknown[]) =>
    length > 0 ? `${label} (${length})` : label;
  return (
    <>
      <PillTabs
        active={tab}
        onChange={onTab}
        tabs={[
          { key: 'requests', label: counted(t('seated.coGuest.requestList'), applicants) },
          { key: 'connected', label: counted(t('seated.coHost.connected'), guests) },
        ]}
      />
      {tab === 'requests' ? (
        <People
          people={applicants}
          icon="hand-left-outline"
          nobody={t('seated.coGuest.noRequests')}
          renderRow={(user, place) => (
            <ApplicantRow
              liveID={liveID}
              user={user}
              place={place}
              onPress={() => onPerson(user)}
            />
          )}
        />
      ) : (
        <People
          people={guests}
          icon="people-outline"
          nobody={t('seated.coGuest.noGuests')}
          renderRow={(guest) => (
            <GuestRow liveID={liveID} guest={guest} onPress={() => onPerson(guest)} />
          )}
        />
      )}
    </>
  );
}

interface PeopleProps<User extends LiveUser> {
  people: readonly User[];
  icon: 'hand-left-outline' | 'people-outline';
  nobody: string;
  renderRow(user: User, place: number): ReactElement;
}

function People<User extends LiveUser>({ people, icon, nobody, renderRow }: PeopleProps<User>) {
  return (
    <View style={styles.list}>
      <LegendList
        data={people}
        keyExtractor={({ userID }) => userID}
        estimatedItemSize={62}
        renderItem={({ item, index }) => renderRow(item, index)}
        ListEmptyComponent={<EmptyState icon={icon} title={nobody} />}
        showsVerticalScrollIndicator={false}
        style={styles.fill}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, marginHorizontal: -16 },
  fill: { flex: 1 },
});
