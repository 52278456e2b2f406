import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { useAuth } from '@/foundation/session/AuthProvider';
import { PostActionSheet } from '@/foundation/ui/layers/ActionSheet';
import { LiveEnded } from './ended/LiveEnded';
import { GoLiveForm } from './lobby/GoLiveForm';
import { LiveLobby } from './lobby/LiveLobby';
import { useLiveCover } from './lobby/useLiveCover';
import { registerRunningLive, type LiveSurface } from './liveRoomRegistry';
import { LiveRoomPage } from './room/LiveRoomPage';
import { useBackHandler } from './useBackHandler';
import { Connecting } from './visit/Connecting';
import { createLiveVisit, type Visit } from './visit/liveVisit';
import { LocalCameraPreview } from './visit/LocalCameraPreview';

/** A page of its own above the tabs, such as for a live that a friend has shared. */
export function LiveKitLiveScreen({ route }: ScreenProps<'LiveKitLive'>) {
  const { mode, liveId } = route.params ?? {};
  // Each live starts a new visit.
  return <LiveScreen key={liveId} surface="root" mode={mode} liveId={liveId} />;
}

interface LiveScreenProps {
  surface: LiveSurface;
  mode?: 'host' | 'viewer';
  liveId?: string;
  /** Tells the tab when it needs the whole screen. */
  onPhase?(phase: Visit['phase']): void;
}

/** The list of running lives, and the live that the user opens or begins. */
export function LiveScreen({ surface, mode, liveId, onPhase }: LiveScreenProps) {
  const navigation = useNavigation();
  const ownName = useAuth().auth?.user.name ?? '';
  const [live] = useState(() =>
    createLiveVisit({
      surface,
      ownName,
      isInFront: () => navigation.isFocused(),
      leaveScreen: () => navigation.goBack(),
    }),
  );
  const visit = useStore(live.visit);
  const media = useStore(live.media);
  const cover = useLiveCover();
  const [form, setForm] = useState({ title: '', recordEnabled: false });
  const coverUrl = cover.cover.url;
  const [isAsking, setAsking] = useState(false);
  const t = useTexts();
  const { phase } = visit;

  useEffect(() => {
    if (mode === 'viewer' && liveId) void live.joinLiveSession(liveId);
    if (mode === 'host') void live.startLiveSession({ title: '', recordEnabled: false });
    const forget = registerRunningLive(live.close);
    return () => {
      forget();
      live.close();
    };
  }, [live, mode, liveId]);
  useEffect(() => onPhase?.(phase), [phase, onPhase]);

  const leave = () => void live.endOrLeave();
  const leaveSummary = surface === 'tab' ? live.returnToLobby : () => navigation.goBack();
  const isOwn = phase === 'live' && visit.room.session.role === 'host';
  const stepsBack: Partial<Record<Visit['phase'], () => void>> = {
    anchor: live.returnToLobby,
    connecting: leave,
    // In the tab, back leads to the other tabs, and the live goes on meanwhile.
    live: surface === 'root' && isOwn ? () => setAsking(true) : undefined,
    ended: leaveSummary,
  };
  useBackHandler(stepsBack[phase]);

  switch (phase) {
    case 'anchor':
      return (
        <GoLiveForm
          form={form}
          onChange={setForm}
          cover={cover}
          preview={<LocalCameraPreview media={media} />}
          onBack={live.returnToLobby}
          onStart={() => void live.startLiveSession({ ...form, coverUrl })}
        />
      );
    case 'connecting':
      return <Connecting media={media} onClose={leave} />;
    case 'live':
      return (
        <>
          <LiveRoomPage
            key={visit.room.session.sessionId}
            room={visit.room}
            coverUrl={coverUrl}
            preview={media?.picture}
            isEnding={visit.isEnding}
            onLeave={leave}
          />
          <PostActionSheet
            visible={isAsking}
            cancelLabel={t('common.cancel')}
            actions={[
              {
                key: 'end',
                icon: 'power-outline',
                label: t('live.lobby.endOwn'),
                destructive: true,
                onPress: leave,
              },
            ]}
            onClose={() => setAsking(false)}
          />
        </>
      );
    case 'ended':
      return <LiveEnded live={visit.live} isEmbedded={surface === 'tab'} onClose={leaveSummary} />;
    default:
      return (
        <LiveLobby
          onClose={surface === 'root' ? () => navigation.goBack() : undefined}
          onGoLive={live.openGoLiveForm}
          onWatch={({ liveId }) => void live.joinLiveSession(liveId)}
        />
      );
  }
}
