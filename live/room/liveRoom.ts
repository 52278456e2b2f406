import { heartbeatLiveKitLive, type LiveKitLiveSession } from '@/foundation/api/live/sessions';
import { createStore } from '@/foundation/flow/store';
import { t, type PlainTextKey } from '@/foundation/i18n/texts';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import type { EndReason, JoinedRoom, OwnMedia } from '@/platform/rooms/rooms.types';
import { watchingCount } from './audience';
import { hushDuringCalls, isInCall, silenceDuringCalls } from './callsArePrivate';
import { openLiveChat } from './chat';
import { createOwnDevices } from './ownDevices';
import { holdPhone } from './phoneInLive';
import { keepPublishing } from './publishing';
import { askAboutGuests } from './stageRequests';
import { createStageSeat, type SeatNews } from './stageSeat';

/** The host, a viewer on stage, or one who only watches. */
export type LiveRole = 'host' | 'guest' | 'viewer';

const BEAT_MS = 15_000;
/** A crowd's likes are counted together. */
const COUNT_MS = 100;

/** Being taken on stage says itself, by the picture. */
const SEAT_NEWS: Record<SeatNews, PlainTextKey | undefined> = {
  applied: 'live.guest.applySent',
  refused: 'live.guest.notAccepted',
  seated: undefined,
  connected: 'live.guest.connected',
  left: 'live.guest.leftMic',
  takenOff: 'live.guest.leftMic',
};

export type RoomLoss = Exclude<EndReason, 'left'>;

interface LiveRoomOptions {
  session: LiveKitLiveSession;
  line: JoinedRoom;
  ownName: string;
  /** What a host is on air with from the start. */
  sends?: Promise<OwnMedia>;
  /** The room is lost to whoever is in it; told once. */
  onLost(why: RoomLoss, wasHere: boolean): void;
}

export type LiveRoom = ReturnType<typeof openLiveRoom>;

/** A live that somebody is in, with everything that runs for as long as they stay. */
export function openLiveRoom({ session, line, ownName, sends, onLost }: LiveRoomOptions) {
  const { sessionId, anchorImUserId } = session;
  const isHost = session.role === 'host';
  const role = createStore<LiveRole>(isHost ? 'host' : 'viewer');
  const likes = createStore(session.likes);
  const hearts = new Set<() => void>();
  let liked = session.likes;
  let counting: ReturnType<typeof setTimeout> | undefined;
  const showLikes = () => {
    counting = undefined;
    likes.set(liked);
  };
  const phone = holdPhone(isHost ? 'publisher' : 'viewer');
  const devices = createOwnDevices({ line, sends });
  let isOver = false;
  let wasHere = false;
  let { mostWatching } = session;
  let couldPublish = line.now.get().me.canPublish;
  let stopPublishing: (() => void) | undefined;

  const lose = (why: RoomLoss) => {
    if (isOver) return;
    end();
    onLost(why, wasHere);
  };
  const chat = openLiveChat({
    line,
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
    stopPublishing = keepPublishing({
      line,
      wanted() {
        const { camera, microphone } = devices.wanted();
        return { camera, microphone: microphone && !isInCall() };
      },
      areComing: isHost,
      onPublished,
    });
  };
  const goOffAir = () => {
    stopPublishing?.();
    stopPublishing = undefined;
    // Nobody is filmed who is not on stage.
    for (const off of [line.setMicrophone(false), line.setCamera(false)]) {
      off.catch((error: unknown) => console.warn('[LiveKitLive] off air', error));
    }
  };

  const seat = createStageSeat(sessionId, (news) => {
    if (news === 'seated') {
      role.set('guest');
      phone.become('publisher');
      devices.begin();
      goOnAir(seat.published);
    }
    if (news === 'left' || news === 'takenOff') {
      role.set('viewer');
      phone.become('viewer');
      goOffAir();
    }
    const message = SEAT_NEWS[news];
    if (message) showThemedAlert({ message: t(message) });
  });

  const beat = (firstFrame: boolean) =>
    heartbeatLiveKitLive(sessionId, firstFrame).catch((error: unknown) => {
      if (firstFrame) console.warn('[LiveKitLive] heartbeat', error);
    });
  const nameOf = (id: string) => line.now.get().others.find((one) => one.id === id)?.name || id;
  const look = () => {
    const { line: state, end: why, me } = line.now.get();
    mostWatching = Math.max(mostWatching, watchingCount(line.now.get(), anchorImUserId));
    wasHere ||= state === 'here';
    if (why && why !== 'left') lose(why);
    // The right may come later than the word that there is a seat.
    else if (couldPublish && !me.canPublish) seat.demoted();
    couldPublish = me.canPublish;
  };
  const stops = [
    line.now.subscribe(look),
    silenceDuringCalls(line.setVolume),
    hushDuringCalls({
      subscribe: line.now.subscribe,
      isOn: () => line.now.get().me.isMicrophoneOn,
      turn: (isOn) =>
        void line
          .setMicrophone(isOn)
          .catch((error: unknown) => console.warn('[LiveKitLive] microphone', error)),
      returns() {
        if (line.now.get().line !== 'here') return undefined;
        return stopPublishing !== undefined && devices.wanted().microphone;
      },
    }),
  ];
  if (isHost) {
    const beating = setInterval(() => void beat(false), BEAT_MS);
    stops.push(() => clearInterval(beating), askAboutGuests(sessionId, nameOf));
    goOnAir(() => void beat(true));
  }

  function end() {
    if (isOver) return;
    isOver = true;
    stopPublishing?.();
    devices.end();
    clearTimeout(counting);
    stops.forEach((stop) => stop());
    chat.end();
    seat.end();
    phone.release();
    line.leave();
  }

  return {
    session,
    line,
    role,
    devices,
    chat,
    seat,
    /** Own ones and those of others. */
    likes,
    /** At one moment. */
    mostWatching: () => mostWatching,
    onHeart(listener: () => void) {
      hearts.add(listener);
      return () => void hearts.delete(listener);
    },
    end,
  };
}
