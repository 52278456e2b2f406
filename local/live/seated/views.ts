import type { Accounts } from '@/local/accounts/accounts';
import type { Battle, SeatedRoom } from './records';

/** The size of a room's picture: a phone held upright. */
const CANVAS = { w: 720, h: 1280 };
/** Seats leave the top to the host's name and the bottom to the chat. */
const TOP = 176;
const HEIGHT_OF_WIDTH = 4 / 3;
const MOST_LISTED = 100;
/** People and rooms that a host could invite: the latest of them. */
const MOST_CANDIDATES = 20;

/** A single person fills the picture; several stand beside each other in two or three columns. */
function regionOf(place: number, count: number) {
  if (count === 1) return { x: 0, y: 0, ...CANVAS };
  const columns = count <= 4 ? 2 : 3;
  const w = CANVAS.w / columns;
  const h = w * HEIGHT_OF_WIDTH;
  return { x: (place % columns) * w, y: TOP + Math.floor(place / columns) * h, w, h };
}

export type Views = ReturnType<typeof createViews>;

/** The states of a room that phones get, under the names of the app's stores. */
export function createViews(accounts: Accounts) {
  const user = (userID: string) => {
    const account = accounts.byImUserId(userID);
    const name = account?.name ?? '';
    return { userID, userName: name, nickname: name, avatarURL: account?.profileImage ?? '' };
  };
  const hostOf = ({ id, host }: SeatedRoom) => ({ ...user(host), liveID: id });
  const seated = (room: SeatedRoom) =>
    [...room.seats].sort(([, one], [, other]) => one.index - other.index);
  const code = (isOn: boolean) => (isOn ? 1 : 0);

  const live = (room: SeatedRoom) => ({
    liveID: room.id,
    liveName: room.name,
    coverURL: room.coverURL,
    liveOwner: user(room.host),
    totalViewerCount: room.seen.size,
    createTime: room.createTime,
    isPublicVisible: true,
    isSeatEnabled: true,
    seatMode: 'APPLY',
    seatLayoutTemplateID: 600,
    keepOwnerOnSeat: true,
  });

  function seatList(room: SeatedRoom) {
    const others = [...room.linked].flatMap((other) =>
      seated(other).filter(([userID]) => userID === other.host),
    );
    // Locked seats are empty, and take no place in the picture.
    const closed = [...room.locked].map((index) => ({
      ...{ index, isLocked: true, userInfo: null },
      region: { x: 0, y: 0, w: 0, h: 0 },
    }));
    const taken = [...seated(room), ...others].map(([userID, seat], place, all) => ({
      index: place < room.seats.size ? seat.index : place,
      region: regionOf(place, all.length),
      userInfo: {
        ...user(userID),
        microphoneStatus: code(seat.isMicrophoneOn),
        cameraStatus: code(seat.isCameraOn),
        screenStatus: code(seat.isScreenOn),
        allowOpenMicrophone: seat.mayUseMicrophone,
        allowOpenCamera: seat.mayUseCamera,
        isAway: seat.isAway,
      },
    }));
    return [...taken, ...closed];
  }

  return {
    user,
    hostOf,
    live,
    forAll(room: SeatedRoom): Record<string, Record<string, unknown>> {
      const viewers = [...room.people].filter((userID) => userID !== room.host);
      return {
        LiveListStore: { currentLive: live(room) },
        LiveSeatStore: { seatList: seatList(room), canvas: CANVAS },
        CoGuestStore: {
          connected: seated(room).map(([userID, seat]) => ({
            ...user(userID),
            role: userID === room.host ? 0 : 1,
            allowOpenMicrophone: seat.mayUseMicrophone,
            allowOpenCamera: seat.mayUseCamera,
          })),
        },
        CoHostStore: {
          connected: [...room.linked].map(hostOf),
          coHostStatus: room.linked.size > 0 ? 0 : 1,
        },
        LikeStore: { totalLikeCount: room.likes },
        BattleStore: room.battle?.startedAt ? battleState(room.battle, { hostOf }) : NO_BATTLE,
        LiveAudienceStore: {
          audienceCount: viewers.length,
          audienceList: viewers.slice(-MOST_LISTED).map((userID) => ({
            ...user(userID),
            isAdministrator: room.administrators.has(userID),
          })),
        },
      };
    },
    /** States that only the host gets; `all` are the running rooms. */
    forHost(room: SeatedRoom, all: readonly SeatedRoom[]): Record<string, Record<string, unknown>> {
      const { people, seats, applicants, invited } = room;
      const isFree = (userID: string) =>
        !seats.has(userID) && !applicants.has(userID) && !invited.has(userID);
      const asking = all.find(({ asked }) => asked.has(room));
      const busy = new Set(all.flatMap(({ asked }) => [...asked.keys()]));
      const isAlone = (other: SeatedRoom) =>
        other !== room && other.linked.size === 0 && other.asked.size === 0 && !busy.has(other);
      return {
        CoGuestStore: {
          applicants: [...applicants.keys()].map(user),
          invitees: [...invited.keys()].map(user),
          candidates: [...people].filter(isFree).slice(-MOST_CANDIDATES).map(user),
        },
        CoHostStore: {
          invitees: [...room.asked.keys()].map(hostOf),
          applicant: asking ? hostOf(asking) : null,
          candidates: all.filter(isAlone).slice(-MOST_CANDIDATES).map(hostOf),
        },
        LiveSummaryStore: { summaryData: summary(room) },
      };
    },
  };
}

const NO_BATTLE = { currentBattleInfo: null, battleUsers: [], battleScore: null };

/** The hosts in a battle, and the points of each. */
export const battleState = (
  { id, startedAt, scores }: Battle,
  { hostOf }: Pick<Views, 'hostOf'>,
) => ({
  currentBattleInfo: { battleID: id, startTime: startedAt },
  battleUsers: [...scores.keys()].map(hostOf),
  battleScore: Object.fromEntries([...scores].map(([{ host }, score]) => [host, score])),
});

/** The figures of a live; without `endedAt` it still runs, and the app counts its length. */
export const summary = (room: SeatedRoom, endedAt?: number) => ({
  totalDuration: endedAt === undefined ? undefined : endedAt - room.createTime,
  totalViewers: room.seen.size,
  totalMessageSent: room.messages,
  totalGiftCoins: room.giftCoins,
  totalGiftUniqueSenders: room.giftSenders.size,
  totalLikesReceived: room.likes,
});
