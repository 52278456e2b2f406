import { useState } from 'react';
import { useTexts } from '@/foundation/i18n/texts';
import { PostActionSheet } from '@/foundation/ui/layers/ActionSheet';
import { useAction } from '@/foundation/ui/useAction';
import { RoundAction } from '@/live/room/chrome/RoundAction';
import { UserInfoPanel } from '@/live/seated/panels/audience/UserInfoPanel';
import { CoHostStatus } from '@/platform/liveRooms/codes';
import { runLiveOperation } from '@/live/seated/stores/runLiveOperation';
import type { LiveInfo, LiveUser } from '@/platform/liveRooms/records';
import { useBackHandler } from '@/live/useBackHandler';
import { LiveAudienceList } from '@/live/seated/panels/audience/LiveAudienceList';
import { AudioEffectPanel } from '@/live/seated/panels/effects/AudioEffectPanel';
import { BeautyPanel } from '@/live/seated/panels/effects/BeautyPanel';
import { CoGuestPanel, type CoGuestTab } from '@/live/seated/panels/guests/CoGuestPanel';
import { CoHostPanel } from '@/live/seated/panels/hosts/CoHostPanel';
import { useRoomLikes } from '@/live/seated/panels/likes/useRoomLikes';
import { useCoGuestState } from '@/live/seated/stores/coGuestState';
import { useCoHostState } from '@/live/seated/stores/coHostState';
import { useLiveListState } from '@/live/seated/stores/liveListState';
import { LiveStreamActionPanel } from '@/live/seated/pages/room/LiveStreamActionPanel';
import { NetworkQualityPanel } from '@/live/seated/pages/room/NetworkQualityPanel';
import { SeatedRoom } from '@/live/seated/pages/room/SeatedRoom';
import { useEndOfLive } from '@/live/seated/pages/useEndOfLive';
import { useLiveForeground } from '@/live/seated/pages/useLiveForeground';
import { CoGuestApplicants } from './CoGuestApplicants';
import { CoHostInvitation } from './CoHostInvitation';
import { TimePill } from './TimePill';
import { useHostTools } from './useHostTools';

interface HostRoomPageProps {
  live: LiveInfo;
  /** The room is over, or out of reach. */
  isGone: boolean;
  onEnded(): void;
}

type Panel = 'viewers' | 'guests' | 'hosts' | 'network' | 'beauty' | 'sound' | 'exit';

/** A live as its host sees it. */
export function HostRoomPage({ live, isGone, onEnded }: HostRoomPageProps) {
  const t = useTexts();
  const { liveID, liveOwner: host, createTime } = live;
  const { endLive } = useLiveListState();
  const { applicants } = useCoGuestState(liveID);
  const { coHostStatus, exitHostConnection } = useCoHostState(liveID);
  const likes = useRoomLikes(liveID);
  const [panel, setPanel] = useState<Panel | null>(null);
  const [person, setPerson] = useState<LiveUser | null>(null);
  const [toolsOf, setToolsOf] = useState<string | null>(null);
  // Kept while the list is closed: the host finds it as they have left it.
  const [guestTab, setGuestTab] = useState<CoGuestTab>('requests');
  const showRequests = () => {
    setGuestTab('requests');
    setPanel('guests');
  };
  const close = () => setPanel(null);
  const hostTools = useHostTools(setPanel);
  useLiveForeground('anchor');
  useBackHandler(() => setPanel('exit'));

  const end = useAction(() => runLiveOperation(endLive, {}).then(onEnded), 'live.ended.failed');
  const part = useAction(
    () => runLiveOperation(exitHostConnection, { liveID }),
    'seated.toast.operationFailed',
  );
  useEndOfLive('host', { isGone, isLeaving: end.isRunning, onOver: onEnded });

  const isMeeting = coHostStatus === CoHostStatus.CONNECTED;
  return (
    <SeatedRoom
      live={live}
      ownID={host.userID}
      likes={likes}
      isEnding={end.isRunning}
      sign={<TimePill since={createTime} onPress={() => setPanel('network')} />}
      beside={<CoGuestApplicants people={applicants} onPress={showRequests} />}
      buttons={
        <>
          <RoundAction
            icon="people"
            label={t('seated.anchor.guests')}
            onPress={() => setPanel('guests')}
          />
          <RoundAction
            icon="link"
            label={t('seated.anchor.hosts')}
            onPress={() => setPanel('hosts')}
          />
          <RoundAction
            icon="options"
            label={t('seated.anchor.tools')}
            onPress={() => setToolsOf(host.userID)}
          />
        </>
      }
      onTools={setToolsOf}
      onPerson={setPerson}
      onViewers={() => setPanel('viewers')}
      onClose={() => setPanel('exit')}
    >
      <LiveStreamActionPanel
        liveID={liveID}
        userID={toolsOf}
        isAnchorMode
        isSelf={toolsOf === host.userID}
        hostTools={hostTools}
        onClose={() => setToolsOf(null)}
      />
      <LiveAudienceList
        visible={panel === 'viewers'}
        liveID={liveID}
        ownerID={host.userID}
        onClose={close}
      />
      <UserInfoPanel
        visible={person !== null}
        liveID={liveID}
        userInfo={person}
        ownerID={host.userID}
        isOwner
        onClose={() => setPerson(null)}
      />
      <CoGuestPanel
        visible={panel === 'guests'}
        liveID={liveID}
        activeTab={guestTab}
        onTab={setGuestTab}
        onClose={close}
      />
      <CoHostPanel visible={panel === 'hosts'} liveID={liveID} onClose={close} />
      <CoHostInvitation liveID={liveID} ownID={host.userID} />
      <NetworkQualityPanel visible={panel === 'network'} onClose={close} />
      <BeautyPanel visible={panel === 'beauty'} onClose={close} />
      <AudioEffectPanel visible={panel === 'sound'} onClose={close} />
      <PostActionSheet
        visible={panel === 'exit'}
        cancelLabel={t('common.cancel')}
        actions={[
          ...(isMeeting
            ? [
                {
                  key: 'part',
                  icon: 'unlink-outline' as const,
                  label: t('seated.anchor.disconnectCoHost'),
                  onPress: () => void part.run(),
                },
              ]
            : []),
          {
            key: 'end',
            icon: 'power-outline',
            label: t('seated.anchor.closeLiveRoom'),
            destructive: true,
            onPress: () => void end.run(),
          },
        ]}
        onClose={close}
      />
    </SeatedRoom>
  );
}
