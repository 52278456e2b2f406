import { LegendList } from '@legendapp/list/react-native';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { ThemedConfirmDialog } from '@/foundation/ui/layers/ConfirmDialog';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { usePull } from '@/foundation/ui/lists/usePull';
import { EmptyState, LoadingState } from '@/foundation/ui/page/EmptyState';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { useAction } from '@/foundation/ui/useAction';
import { StoreName } from '@/platform/im/constants';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import type { CoHost, LiveUser } from '@/platform/liveRooms/records';
import { useCoHostState } from '@/live/seated/stores/coHostState';
import { useLiveListState } from '@/live/seated/stores/liveListState';
import { useLoginState } from '@/live/seated/stores/loginState';
import { UserInfoPanel } from '@/live/seated/panels/audience/UserInfoPanel';
import { liveUserName } from '@/live/seated/panels/liveUserName';
import { useRefresh } from '@/live/seated/panels/useRefresh';
import { InviteRow } from './InviteRow';
import { offeredRooms } from './offeredRooms';
import { useRejectApplicantsWhileInviting } from './useRejectApplicantsWhileInviting';

export interface CoHostPanelProps {
  visible: boolean;
  liveID: string;
  onClose(): void;
}

/**
 * Lets the host link another host's room with this one. It stays mounted while hidden, since requests for seats are
 * rejected as long as an invitation is open.
 */
export function CoHostPanel({ visible, liveID, onClose }: CoHostPanelProps) {
  const t = useTexts();
  useRejectApplicantsWhileInviting(liveID);
  const [person, setPerson] = useState<LiveUser | null>(null);
  // The person's card closes with the list, and doesn't open with it again.
  if (!visible && person) setPerson(null);
  return (
    <>
      <Sheet visible={visible} isTall onClose={onClose} title={t('seated.coHost.invite')}>
        <Hosts liveID={liveID} onClose={onClose} onPerson={setPerson} />
      </Sheet>
      <UserInfoPanel
        visible={visible && person !== null}
        liveID={liveID}
        userInfo={person}
        onClose={() => setPerson(null)}
      />
    </>
  );
}

const A_PAGE = 20;

interface HostsProps extends Omit<CoHostPanelProps, 'visible'> {
  onPerson(person: LiveUser): void;
}

function Hosts({ liveID, onClose, onPerson }: HostsProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const { loginUserInfo } = useLoginState();
  const { connected, invitees } = useCoHostState(liveID);
  const { liveList, liveListCursor, fetchLiveList } = useLiveListState();
  const blocked = useEngineData(StoreName.FRIEND, 'blacklist');
  const linked = connected.filter(({ userID }) => userID !== loginUserInfo?.userID);
  const read = (cursor: string) => runLiveOperation(fetchLiveList, { cursor, count: A_PAGE });
  const nextPage = useAction(read, 'seated.toast.refreshFailed');
  const pull = usePull(useRefresh(() => read('')));
  useEffect(() => void fetchLiveList({ cursor: '', count: A_PAGE }), [fetchLiveList]);
  return (
    <>
      {linked.length > 0 && <Linked liveID={liveID} hosts={linked} onEnded={onClose} />}
      <Text role="heading" style={common.sectionTitle}>
        {t('seated.coHost.onlineAnchors')}
      </Text>
      <View style={styles.list}>
        <LegendList
          data={offeredRooms(liveList, loginUserInfo?.userID, linked).filter(
            ({ liveOwner }) => !blocked.includes(liveOwner.userID),
          )}
          extraData={invitees}
          keyExtractor={(room) => room.liveID}
          estimatedItemSize={62}
          renderItem={({ item }) => (
            <InviteRow
              liveID={liveID}
              room={item}
              isInvited={invitees.some((invitee) => invitee.liveID === item.liveID)}
              onPerson={() => onPerson(item.liveOwner)}
            />
          )}
          ListEmptyComponent={
            <EmptyState icon="radio-outline" title={t('seated.coHost.nobodyElse')} />
          }
          ListFooterComponent={nextPage.isRunning ? <LoadingState /> : null}
          onEndReached={() => void (liveListCursor && nextPage.run(liveListCursor))}
          onEndReachedThreshold={0.1}
          showsVerticalScrollIndicator={false}
          refreshControl={pull}
          style={styles.fill}
        />
      </View>
    </>
  );
}

interface LinkedProps {
  liveID: string;
  hosts: readonly CoHost[];
  onEnded(): void;
}

function Linked({ liveID, hosts, onEnded }: LinkedProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const { exitHostConnection } = useCoHostState(liveID);
  const [isAsking, setAsking] = useState(false);
  const end = useAction(async () => {
    await runLiveOperation(exitHostConnection, { liveID });
    onEnded();
  }, 'seated.toast.operationFailed');
  return (
    <>
      <Text role="heading" style={common.sectionTitle}>
        {t('seated.coHost.connected')}
      </Text>
      <ListGroup>
        {hosts.map((host) => (
          <ListRow
            key={host.userID}
            left={
              <SystemImAvatar
                userId={host.userID}
                uri={host.avatarURL}
                name={liveUserName(host)}
                size={36}
              />
            }
            title={liveUserName(host)}
          />
        ))}
      </ListGroup>
      <Button
        kind="dangerOutline"
        label={t('seated.coHost.disconnect')}
        onPress={() => setAsking(true)}
      />
      <ThemedConfirmDialog
        visible={isAsking}
        danger
        message={t('seated.coHost.disconnectConfirm')}
        cancelText={t('common.cancel')}
        confirmText={t('seated.coHost.disconnect')}
        loading={end.isRunning}
        onCancel={() => setAsking(false)}
        onConfirm={() => void end.run().then(() => setAsking(false))}
      />
    </>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, marginHorizontal: -16 },
  fill: { flex: 1 },
});
