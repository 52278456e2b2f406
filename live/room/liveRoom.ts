import { heartbeatLiveKitLive, type LiveKitLiveSession } from '@/foundation/api/live/sessions';
import { createStore } from '@/foundation/flow/store';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import type { EndReason, JoinedRoom, LocalMedia } from '@/platform/rooms/rooms.types';
import { watchingCount } from './audience';
import { muteMicrophoneDuringCalls, isInCall, muteSoundDuringCalls } from './muteDuringCalls';
import { openLiveChat } from './chat';
import { createLiveAvControls } from './liveAvControls';
import { holdLiveForeground } from './liveForeground';
import { ensurePublish } from './ensurePublish';
import { promptLinkmicApplies } from './linkmicApplies';
import { createLinkmicSeat, type SeatNews } from './linkmicSeat';
import { findName, withNames } from './withNames';

/** The host, a viewer on stage, or a viewer. */
export type LiveRole = 'host' | 'guest' | 'viewer';

const HEARTBEAT_INTERVAL_MS = 15_000;
/** A crowd's likes are counted together. */
const COUNT_MS = 100;

/** Being taken on stage needs no message, as the user sees their own picture. */
const SEAT_NEWS: Record<SeatNews, PlainTextKey | undefined> = {
  applied: 'live.guest.applySent',
  refused: 'live.guest.notAccepted',
  seated: undefined,
  connected: 'live.guest.connected',
  left: 'live.guest.leftMic',
  takenOff: 'live.guest.leftMic',
};

export type LiveLeaveReason = Exclude<EndReason, 'left'>;

interface LiveRoomOptions {
  session: LiveKitLiveSession;
  connection: JoinedRoom;
  ownName: string;
  /** The devices with which the host begins. */
  sends?: Promise<LocalMedia>;
  /** The connection to the live is lost for good; called once. */
  onLost(why: LiveLeaveReason, wasHere: boolean): void;
}

export type LiveRoom = ReturnType<typeof openLiveRoom>;

/** A live that the user is in, with everything that runs until they leave. */
export function openLiveRoom({ session, ownName, sends, onLost, ...given }: LiveRoomOptions) {
  const connection = withNames(given.connection);
  const { sessionId, anchorImUserId } = session;
  const isHost = session.role === 'host';
  const role = createStore<LiveRole>(isHost ? 'host' : 'viewer');
  const likeCount = createStore(session.likes);
  const hearts = new Set<() => void>();
  let liked = session.likes;
  let counting: ReturnType<typeof setTimeout> | undefined;
  const showLikes = () => {
    counting = undefined;
    likeCount.set(liked);
  };
  const phone = holdLiveForeground(isHost ? 'publisher' : 'viewer');
  const avControls = createLiveAvControls({ connection, sends });
  let isOver = false;
  let wasHere = false;
  let { mostWatching } = session;
  let couldPublish = connection.now.get().me.canPublish;
  let stopPublishing: (() => void) | undefined;

  const lose = (why: LiveLeaveReason) => {
    if (isOver) return;
    end();
    onLost(why, wasHere);
  };
  const chat = openLiveChat({
    connection,
    sessionId,
    anchorImUserId,
    ownName,
    onLike(count) {
      liked += count;
      counting ??= setTimeout(showLikes, COUNT_MS);
      hearts.forEach((tell) => tell());
    },
    onKicked: () => lose('removed'),
  });

  const goOnAir = (onPublished: () => void) => {
    stopPublishing = ensurePublish({
      connection,
      wanted() {
        const { camera, microphone } = avControls.wanted();
        return { camera, microphone: microphone && !isInCall() };
      },
      areComing: isHost,
      onPublished,
    });
  };
  const goOffAir = () => {
    stopPublishing?.();
    stopPublishing = undefined;
    // Turns off the devices of users who are no longer on stage.
    for (const off of [connection.setMicrophone(false), connection.setCamera(false)]) {
      off.catch((error: unknown) => console.warn('[LiveKitLive] off air', error));
    }
  };

  const seat = createLinkmicSeat(sessionId, (news) => {
    if (news === 'seated') role.set('guest');
    if (news === 'left' || news === 'takenOff') {
      role.set('viewer');
      phone.become('viewer');
      goOffAir();
    }
    const message = SEAT_NEWS[news];
    if (!message) return;
    // The notice to wait closes once the host has decided, the one of being on stage with the turn there.
    const until = news === 'applied' || news === 'connected' ? seat.whenMovedOn() : undefined;
    showThemedAlert({ message: t(message), until });
  });

  const sendHeartbeat = (firstFrame: boolean) =>
    heartbeatLiveKitLive(sessionId, firstFrame).catch((error: unknown) => {
      if (firstFrame) console.warn('[LiveKitLive] heartbeat', error);
    });
  const handleRoomState = () => {
    const { connectionState: state, end: why, me } = connection.now.get();
    mostWatching = Math.max(mostWatching, watchingCount(connection.now.get(), anchorImUserId));
    wasHere ||= state === 'here';
    if (why && why !== 'left') lose(why);
    // The permission to publish may come later than the message that there is a seat.
    else if (couldPublish && !me.canPublish) seat.handleDemoted();
    couldPublish = me.canPublish;
  };
  const stops = [
    connection.now.subscribe(handleRoomState),
    muteSoundDuringCalls(connection.setVolume),
    muteMicrophoneDuringCalls({
      subscribe: connection.now.subscribe,
      isOn: () => connection.now.get().me.isMicrophoneOn,
      turn: (isOn) =>
        void connection
          .setMicrophone(isOn)
          .catch((error: unknown) => console.warn('[LiveKitLive] microphone', error)),
      returns() {
        if (connection.now.get().connectionState !== 'here') return undefined;
        return stopPublishing !== undefined && avControls.wanted().microphone;
      },
    }),
  ];
  if (isHost) {
    const beating = setInterval(() => void sendHeartbeat(false), HEARTBEAT_INTERVAL_MS);
    stops.push(
      () => clearInterval(beating),
      promptLinkmicApplies(sessionId, (id) => findName(connection, id)),
    );
    goOnAir(() => void sendHeartbeat(true));
  }

  function end() {
    if (isOver) return;
    isOver = true;
    stopPublishing?.();
    avControls.end();
    clearTimeout(counting);
    stops.forEach((stop) => stop());
    chat.end();
    seat.end();
    phone.release();
    connection.leave();
  }

  return {
    session,
    connection,
    role,
    avControls,
    chat,
    seat,
    ownName,
    /** Opens the devices of a guest whom the host has let on stage, once they see it. */
    goOnStage() {
      if (isOver || stopPublishing || role.get() !== 'guest') return;
      phone.become('publisher');
      avControls.begin();
      goOnAir(seat.handleGuestPublished);
    },
    /** The user's own likes and those of others. */
    likeCount,
    /** The highest number of viewers at the same time. */
    mostWatching: () => mostWatching,
    onHeart(listener: () => void) {
      hearts.add(listener);
      return () => void hearts.delete(listener);
    },
    end,
  };
}
