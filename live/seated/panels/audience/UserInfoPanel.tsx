import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useIsWaiting } from '@/foundation/chat/waitingRows';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { ThemedConfirmDialog } from '@/foundation/ui/layers/ConfirmDialog';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { whileOnPage } from '@/foundation/navigation/whileOnPage';
import { useAction } from '@/foundation/ui/useAction';
import { StoreName } from '@/platform/im/constants';
import { confirmBlockPeer, blockingRow, unblockPeer } from '@/social/profile/blocking';
import { usePersonProfile } from '@/social/profile/personProfile';
import { useLiveAudienceState } from '@/live/seated/stores/audienceState';
import { useLoginState } from '@/live/seated/stores/loginState';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import type { LiveUser } from '@/platform/liveRooms/records';
import { liveUserName } from '@/live/seated/panels/liveUserName';

export interface UserInfoPanelProps {
  visible: boolean;
  liveID: string;
  userInfo: LiveUser | null;
  /** With the owner's id the card shows the room's id for them, and the Vorna ID for others. */
  ownerID?: string;
  /** The signed-in user owns the room. */
  isOwner?: boolean;
  onClose(): void;
  onBlockSuccess?(userID: string): void;
  /** Left out where people can't be reported. */
  onReportPress?(userID: string): void;
}

/** The card of a person in the room, with the actions for them. */
export function UserInfoPanel({ userInfo, ...props }: UserInfoPanelProps) {
  return (
    <Sheet visible={props.visible && userInfo !== null} onClose={props.onClose}>
      {userInfo && <Card {...props} userInfo={userInfo} />}
    </Sheet>
  );
}

interface CardProps extends UserInfoPanelProps {
  userInfo: LiveUser;
}

function Card({ userInfo, ownerID, ...props }: CardProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const { loginUserInfo } = useLoginState();
  const { userID, avatarURL } = userInfo;
  const name = liveUserName(userInfo);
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
        {/* Keeps the line's place until the text is loaded. */}
        <Text selectable numberOfLines={1} style={common.subText}>
          {line || ' '}
        </Text>
      </View>
      {userID !== loginUserInfo?.userID && <Actions {...props} userInfo={userInfo} />}
    </>
  );
}

function Actions(props: Omit<CardProps, 'ownerID'>) {
  const { liveID, userInfo, isOwner, onClose, onBlockSuccess, onReportPress } = props;
  const t = useTexts();
  const { userID } = userInfo;
  const name = liveUserName(userInfo);
  const isBlocked = useEngineData(StoreName.FRIEND, 'blacklist').includes(userID);
  const isBlocking = useIsWaiting(blockingRow(userID));
  const [isAsking, setAsking] = useState(false);
  const { kickUserOutOfRoom } = useLiveAudienceState(liveID);
  const remove = useAction(async () => {
    const isThere = whileOnPage();
    await runLiveOperation(kickUserOutOfRoom, { liveID, userID });
    if (isThere()) onClose();
  }, 'seated.toast.operationFailed');
  return (
    <>
      <ListGroup>
        {onReportPress && (
          <ListRow
            icon="flag-outline"
            title={t('chatMore.reportUser')}
            onPress={() => {
              onClose();
              onReportPress(userID);
            }}
          />
        )}
        <ListRow
          icon="ban-outline"
          title={t(isBlocked ? 'chatMore.unblockFriend' : 'chatMore.blockFriend')}
          isWaiting={isBlocking}
          destructive={!isBlocked}
          onPress={() => {
            if (isBlocked) void unblockPeer({ userID, name });
            else confirmBlockPeer({ userID, name }, () => onBlockSuccess?.(userID));
          }}
        />
        {isOwner && (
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
