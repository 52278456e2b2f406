import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useIsWaiting } from '@/foundation/chat/changes';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ThemedConfirmDialog } from '@/foundation/ui/layers/ConfirmDialog';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { useAction } from '@/foundation/ui/useAction';
import { StoreName } from '@/platform/im/constants';
import { confirmBlockPeer, blockingRow, unblockPeer } from '@/social/profile/blocking';
import { usePersonProfile } from '@/social/profile/personProfile';
import { useLiveAudienceState } from '../../stores/audienceState';
import { useLoginState } from '../../stores/loginState';
import { outcomeOf } from '../../stores/outcomeOf';
import type { LiveUser } from '../../stores/records';
import { nameOf } from '../nameOf';

export interface PersonSheetProps {
  visible: boolean;
  liveID: string;
  person: LiveUser | null;
  /** Below the host's name stands the id of the room, below the others' their Vorna ID. */
  ownerID?: string;
  /** Who looks owns the room. */
  canRemove?: boolean;
  onClose(): void;
  onBlocked?(userID: string): void;
  /** Where there is a way to report somebody. */
  onReport?(userID: string): void;
}

/** Anybody in the room, the host included, with what can be done about them. */
export function PersonSheet({ person, ...props }: PersonSheetProps) {
  return (
    <Sheet visible={props.visible && person !== null} onClose={props.onClose}>
      {person && <Card {...props} person={person} />}
    </Sheet>
  );
}

interface CardProps extends PersonSheetProps {
  person: LiveUser;
}

function Card({ person, ownerID, ...props }: CardProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const { loginUserInfo } = useLoginState();
  const { userID, avatarURL } = person;
  const name = nameOf(person);
  const { vornaId } = usePersonProfile({ userID });
  const line =
    userID === ownerID
      ? `${t('seated.userInfoPanel.liveRoomId')}：${props.liveID}`
      : vornaId && `@${vornaId}`;
  return (
    <>
      <View style={styles.head}>
        <SystemImAvatar userId={userID} uri={avatarURL} name={name} size={72} />
        <Text role="heading" numberOfLines={2} style={[common.titleMd, styles.name]}>
          {name}
        </Text>
        {/* It has its place before it is known. */}
        <Text selectable numberOfLines={1} style={common.subText}>
          {line || ' '}
        </Text>
      </View>
      {userID !== loginUserInfo?.userID && <Actions {...props} person={person} />}
    </>
  );
}

function Actions(props: Omit<CardProps, 'ownerID'>) {
  const { liveID, person, canRemove, onClose, onBlocked, onReport } = props;
  const t = useTexts();
  const { userID } = person;
  const name = nameOf(person);
  const isBlocked = useEngineData(StoreName.FRIEND, 'blacklist').includes(userID);
  const isBlocking = useIsWaiting(blockingRow(userID));
  const [isAsking, setAsking] = useState(false);
  const { kickUserOutOfRoom } = useLiveAudienceState(liveID);
  const remove = useAction(
    () => outcomeOf(kickUserOutOfRoom, { liveID, userID }).then(onClose),
    'seated.toast.operationFailed',
  );
  return (
    <>
      <ListGroup>
        {onReport && (
          <ListRow
            icon="flag-outline"
            title={t('chatMore.reportUser')}
            onPress={() => {
              onClose();
              onReport(userID);
            }}
          />
        )}
        <ListRow
          icon="ban-outline"
          title={t(isBlocked ? 'chatMore.unblockFriend' : 'chatMore.blockFriend')}
          isWaiting={isBlocking}
          destructive={!isBlocked}
          onPress={() => {
            if (isBlocked) void unblockPeer(userID);
            else confirmBlockPeer({ userID, name }, () => onBlocked?.(userID));
          }}
        />
        {canRemove && (
          <ListRow
            icon="exit-outline"
            title={t('seated.audienceList.removeOut')}
            destructive
            onPress={() => setAsking(true)}
          />
        )}
      </ListGroup>
      <ThemedConfirmDialog
        visible={isAsking}
        danger
        message={t('seated.audienceList.confirmKickOut', { name })}
        cancelText={t('common.cancel')}
        confirmText={t('seated.audienceList.removeOut')}
        loading={remove.isRunning}
        onCancel={() => setAsking(false)}
        onConfirm={() => void remove.run().then(() => setAsking(false))}
      />
    </>
  );
}

const styles = StyleSheet.create({
  head: { alignItems: 'center', gap: 4, paddingBottom: 4 },
  name: { marginTop: 8, textAlign: 'center' },
});
