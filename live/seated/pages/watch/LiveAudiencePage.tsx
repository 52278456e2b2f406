import { useState } from 'react';
import { isGiftFeatureEnabled } from '@/foundation/config/appConfig';
import { withTimeout } from '@/foundation/flow/withTimeout';
import { t as say, useTexts } from '@/foundation/i18n/texts';
import { PostActionSheet, type SheetAction } from '@/foundation/ui/layers/ActionSheet';
import { ThemedConfirmDialog } from '@/foundation/ui/layers/ConfirmDialog';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { toastFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';
import { RoundAction } from '@/live/room/chrome/RoundAction';
import { useHostFollow } from '@/live/sharing/useHostFollow';
import { shareText } from '@/platform/device/shareText';
import { ReportSheet } from '@/social/profile/sidePanel/ReportSheet';
import { UserInfoPanel } from '@/live/seated/panels/audience/UserInfoPanel';
import { sendOneGift } from '@/live/seated/panels/gifts/sendOneGift';
import { liveUserName } from '@/live/seated/panels/liveUserName';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import type { LiveInfo, LiveUser } from '@/platform/liveRooms/records';
import { useBackHandler } from '@/live/useBackHandler';
import { LiveAudienceList } from '@/live/seated/panels/audience/LiveAudienceList';
import { CoGuestRequestPanel } from '@/live/seated/panels/guests/CoGuestRequestPanel';
import { GiftButton } from '@/live/seated/panels/gifts/GiftButton';
import { GiftPicker } from '@/live/seated/panels/gifts/GiftPicker';
import { LikeButton } from '@/live/seated/panels/likes/LikeButton';
import { useRoomLikes } from '@/live/seated/panels/likes/useRoomLikes';
import { useCoGuestState } from '@/live/seated/stores/coGuestState';
import { useCoHostState } from '@/live/seated/stores/coHostState';
import { useLiveListState } from '@/live/seated/stores/liveListState';
import { useLoginState } from '@/live/seated/stores/loginState';
import { LiveStreamActionPanel } from '@/live/seated/pages/room/LiveStreamActionPanel';
import { SeatedRoom } from '@/live/seated/pages/room/SeatedRoom';
import { useEndOfLive } from '@/live/seated/pages/useEndOfLive';
import { useLiveForeground } from '@/live/seated/pages/useLiveForeground';
import { useGuestSeat } from './useGuestSeat';

interface LiveAudiencePageProps {
  live: LiveInfo;
  /** The room is over, or out of reach. */
  isGone: boolean;
  onBack(): void;
}

type Panel = 'viewers' | 'gifts' | 'asking' | 'waiting' | 'waysOut' | 'exit';

const LONGEST_GOODBYE_MS = 3000;

async function shareLive(name: string, liveID: string): Promise<void> {
  const message = say('seated.audience.shareMessage', { name, liveID });
  // If the text can't be shared, it is copied.
  if (!(await shareText(say('seated.audience.share'), message))) {
    copyText(message, say('common.copied'));
  }
}

/** The page of a live for viewers and guests on a seat. */
export function LiveAudiencePage({ live, isGone, onBack }: LiveAudiencePageProps) {
  const t = useTexts();
  const { liveID, liveOwner: host } = live;
  const ownID = useLoginState().loginUserInfo?.userID;
  const { leaveLive, clearLiveSession } = useLiveListState();
  const { disconnect, cancelApplication } = useCoGuestState(liveID);
  const { connected: coHosts } = useCoHostState(liveID);
  const likes = useRoomLikes(liveID);
  const seat = useGuestSeat(liveID, ownID);
  const isSeated = seat.at === 'seat';
  const [panel, setPanel] = useState<Panel | null>(null);
  const [person, setPerson] = useState<LiveUser | null>(null);
  const [reported, setReported] = useState<string | null>(null);
  const [toolsOf, setToolsOf] = useState<string | null>(null);
  const close = () => setPanel(null);
  const showGifts = () => setPanel('gifts');
  const canGive = isGiftFeatureEnabled();
  useLiveForeground(isSeated ? seat.part : 'audience');
  useBackHandler(() => setPanel('exit'));
  const follow = useHostFollow(host.userID, toastFailure('live.common.followFailed'));

  const goodbye = () => {
    clearLiveSession();
    onBack();
  };
  const leaving = useAction(async () => {
    likes.flushLikes();
    // Without a connection the user doesn't wait for an answer.
    await withTimeout(leaveLive(), LONGEST_GOODBYE_MS).catch(() => undefined);
    goodbye();
  }, 'seated.toast.operationFailed');
  const standUp = useAction(
    () => runLiveOperation(disconnect, { liveID }),
    'seated.toast.operationFailed',
  );
  const withdraw = useAction(
    () => runLiveOperation(cancelApplication, { liveID }).then(seat.withdrawn),
    'seated.toast.operationFailed',
  );

  useEndOfLive('viewer', { isGone, isLeaving: leaving.isRunning, onOver: goodbye });

  const onBlockSuccess = (userID: string) => {
    setPerson(null);
    close();
    if (userID !== host.userID) return;
    void leaving.run();
    showToast({ type: 'info', text1: say('seated.audience.blockedAnchorExit') });
  };
  const leaveSeat: SheetAction = {
    key: 'seat',
    icon: 'mic-off-outline',
    label: t('seated.audience.disconnectCoGuest'),
    onPress: () => void standUp.run(),
  };
  const leaveRoom: SheetAction = {
    key: 'room',
    icon: 'exit-outline',
    label: t('seated.audience.exitLiveRoom'),
    destructive: true,
    onPress: () => setPanel('exit'),
  };
  return (
    <SeatedRoom
      live={live}
      ownID={ownID}
      likes={likes}
      follow={follow}
      isEnding={leaving.isRunning}
      buttons={
        <>
          {seat.at === 'none' && (
            <RoundAction
              icon="mic"
              label={t('seated.coGuest.entry')}
              disabled={coHosts.length > 0}
              onPress={() => setPanel('asking')}
            />
          )}
          {seat.at === 'waiting' && (
            <RoundAction
              icon="hourglass"
              label={t('seated.coGuest.applying')}
              onPress={() => setPanel('waiting')}
            />
          )}
          {isSeated && (
            <RoundAction
              icon="options"
              label={t('seated.anchor.tools')}
              onPress={() => setToolsOf(ownID ?? null)}
            />
          )}
          <LikeButton likes={likes} />
          {canGive && (
            <RoundAction icon="gift" label={t('seated.gift.entry')} onPress={showGifts} />
          )}
          <RoundAction
            icon="arrow-redo"
            label={t('seated.audience.share')}
            onPress={() => void shareLive(liveUserName(host), liveID)}
          />
        </>
      }
      besideField={canGive && <GiftButton onPress={showGifts} />}
      onTools={setToolsOf}
      onPerson={setPerson}
      onViewers={() => setPanel('viewers')}
      // A guest may want to leave the seat only, and not the room.
      onClose={() => setPanel(isSeated ? 'waysOut' : 'exit')}
    >
      <LiveStreamActionPanel
        liveID={liveID}
        userID={toolsOf}
        isAnchorMode={false}
        isSelf
        onClose={() => setToolsOf(null)}
      />
      <CoGuestRequestPanel
        visible={panel === 'asking'}
        liveID={liveID}
        onClose={close}
        onStatusChange={seat.follow}
      />
      {canGive && (
        <GiftPicker
          visible={panel === 'gifts'}
          liveID={liveID}
          onClose={close}
          onGiftSelect={(gift) => {
            close();
            void sendOneGift(liveID, gift);
          }}
          onRecharge={() =>
            showToast({ type: 'info', text1: say('seated.gift.rechargeDeveloping') })
          }
        />
      )}
      <LiveAudienceList
        visible={panel === 'viewers'}
        liveID={liveID}
        ownerID={host.userID}
        onClose={close}
        onBlockSuccess={onBlockSuccess}
        onReportPress={setReported}
      />
      <UserInfoPanel
        visible={person !== null}
        liveID={liveID}
        userInfo={person}
        ownerID={host.userID}
        onClose={() => setPerson(null)}
        onBlockSuccess={onBlockSuccess}
        onReportPress={setReported}
      />
      <ReportSheet
        visible={reported !== null}
        person={{ userID: reported ?? '' }}
        live={{ liveId: liveID, isReported: reported === host.userID }}
        onClose={() => setReported(null)}
      />
      <PostActionSheet
        visible={panel === 'waiting'}
        cancelLabel={t('common.cancel')}
        actions={[
          {
            key: 'withdraw',
            icon: 'close-circle-outline',
            label: t('seated.audience.cancelCoGuestApply'),
            onPress: () => void withdraw.run(),
          },
        ]}
        onClose={close}
      />
      <PostActionSheet
        visible={panel === 'waysOut' && isSeated}
        cancelLabel={t('common.cancel')}
        actions={[leaveSeat, leaveRoom]}
        onClose={close}
      />
      <ThemedConfirmDialog
        visible={panel === 'exit'}
        message={t('seated.audience.exitLiveRoomConfirm')}
        cancelText={t('common.cancel')}
        confirmText={t('seated.audience.exitLiveRoom')}
        loading={leaving.isRunning}
        onCancel={close}
        onConfirm={() => void leaving.run()}
      />
    </SeatedRoom>
  );
}
