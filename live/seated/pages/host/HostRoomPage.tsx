import { useEffect, useEffectEvent, useState } from 'react';
import { t as say, useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { PostActionSheet } from '@/foundation/ui/layers/ActionSheet';
import { useAction } from '@/foundation/ui/useAction';
import { RoundAction } from '@/live/room/chrome/RoundAction';
import { LiveAudienceList } from '../../panels/audience/LiveAudienceList';
import { PersonSheet } from '../../panels/audience/PersonSheet';
import { AudioEffectPanel } from '../../panels/effects/AudioEffectPanel';
import { BeautyPanel } from '../../panels/effects/BeautyPanel';
import { CoGuestPanel } from '../../panels/guests/CoGuestPanel';
import { CoHostPanel } from '../../panels/hosts/CoHostPanel';
import { useRoomLikes } from '../../panels/likes/useRoomLikes';
import { useCoGuestState } from '../../stores/coGuestState';
import { CoHostStatus, useCoHostState } from '../../stores/coHostState';
import { useLiveListState } from '../../stores/liveListState';
import { outcomeOf } from '../../stores/outcomeOf';
import type { LiveInfo, LiveUser } from '../../stores/records';
import { LiveStreamActionPanel } from '../room/LiveStreamActionPanel';
import { NetworkQualityPanel } from '../room/NetworkQualityPanel';
import { SeatedRoom } from '../room/SeatedRoom';
import { useBack } from '@/live/useBack';
import { useHeldPhone } from '../useHeldPhone';
import { Applicants } from './Applicants';
import { HostInvitation } from './HostInvitation';
import { TimePill } from './TimePill';
import { useHostTools } from './useHostTools';

interface HostRoomPageProps {
  live: LiveInfo;
  /** The room is over, or out of reach. */
  isGone: boolean;
  onEnded(): void;
}

type Panel = 'viewers' | 'guests' | 'hosts' | 'network' | 'beauty' | 'sound' | 'exit';

/** Why a live is over, by the number that comes with the news. */
const ENDS: Readonly<Record<number, PlainTextKey>> = {
  2: 'seated.anchor.liveForceClosed',
  3: 'live.leave.connectionLost',
  4: 'live.leave.connectionLost',
};
/** Whoever ends a live hears of it before this is over. */
const GRACE_MS = 1500;

/** A live as its host sees it. */
export function HostRoomPage({ live, isGone, onEnded }: HostRoomPageProps) {
  const t = useTexts();
  const { liveID, liveOwner: host, createTime } = live;
  const { endLive, addLiveListListener } = useLiveListState();
  const { applicants } = useCoGuestState(liveID);
  const { coHostStatus, exitHostConnection } = useCoHostState(liveID);
  const likes = useRoomLikes(liveID);
  const [panel, setPanel] = useState<Panel | null>(null);
  const [person, setPerson] = useState<LiveUser | null>(null);
  const [toolsOf, setToolsOf] = useState<string | null>(null);
  const close = () => setPanel(null);
  const hostTools = useHostTools(setPanel);
  useHeldPhone('anchor');
  useBack(() => setPanel('exit'));

  const end = useAction(() => outcomeOf(endLive, {}).then(onEnded), 'live.ended.failed');
  const part = useAction(
    () => outcomeOf(exitHostConnection, { liveID }),
    'seated.toast.operationFailed',
  );
  const lose = useEffectEvent((why: PlainTextKey) => {
    if (end.isRunning) return;
    showThemedAlert({ message: say(why) });
    onEnded();
  });
  useEffect(
    () =>
      addLiveListListener('onLiveEnded', ({ reason }) =>
        lose(ENDS[reason] ?? 'seated.audience.liveEnded'),
      ),
    [addLiveListListener],
  );
  useEffect(() => {
    if (!isGone) return undefined;
    const timer = setTimeout(() => lose('live.leave.connectionLost'), GRACE_MS);
    return () => clearTimeout(timer);
  }, [isGone]);

  const isMeeting = coHostStatus === CoHostStatus.CONNECTED;
  return (
    <SeatedRoom
      live={live}
      ownID={host.userID}
      likes={likes}
      isEnding={end.isRunning}
      sign={<TimePill since={createTime} onPress={() => setPanel('network')} />}
      beside={<Applicants people={applicants} onPress={() => setPanel('guests')} />}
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
        isHost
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
      <PersonSheet
        visible={person !== null}
        liveID={liveID}
        person={person}
        ownerID={host.userID}
        canRemove
        onClose={() => setPerson(null)}
      />
      <CoGuestPanel visible={panel === 'guests'} liveID={liveID} onClose={close} />
      <CoHostPanel visible={panel === 'hosts'} liveID={liveID} onClose={close} />
      <HostInvitation liveID={liveID} ownID={host.userID} />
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
