import type { Server } from 'node:http';
import type { WebSocket } from 'ws';
import type { Accounts } from '@/local/accounts/accounts';
import type { Store } from '@/local/store/database';
import { TYPES, type KickType } from '@/platform/im/constants';
import type { CustomPayload } from '@/platform/im/models';
import type { CallName, ServiceCalls } from '@/platform/im/protocol';
import { createBulkSeed } from './bulkSeed';
import { createCalls, type Handlers } from './calls';
import { createConversations, type Conversations } from './conversations';
import { createDevices } from './devices';
import { createDoor, type Login } from './door';
import { createFriends } from './friends';
import { createGroups } from './groups';
import { refuse } from './imError';
import { createJournal, type Journal } from './journal';
import { createLines } from './lines';
import { createMembership } from './membership';
import { createMessages, type Draft } from './messages';
import { createMissed } from './missed';
import { createPersonalLists } from './personalLists';
import { createProfiles, SYSTEM_USER } from './profiles';
import { createRecords } from './records';
import { createSearch } from './search';
import { createSigner, type ImCredentials } from './userSig';
import { createViews } from './views';

export { imMigrations } from './schema';

interface ImServiceOptions {
  store: Store;
  accounts: Accounts;
  dataFolder: string;
  sdkAppId?: number;
}

const LONGEST_TIMER = 2 ** 31 - 1;

type Receiver = { user: string } | { group: string };

/** The chat service: everything behind the WebSocket at "/im", and the doors for the core API. */
export function createImService(options: ImServiceOptions) {
  const { store, accounts, dataFolder, sdkAppId = 1400000001 } = options;
  const signer = createSigner(dataFolder, sdkAppId);
  const lines = createLines({
    revision: () => journal.revision(),
    describe: (user, changed) => conversations.describeChanged(user, changed),
  });
  const journal: Journal = createJournal(store, lines.together);
  const devices = createDevices(store);
  const lists = createPersonalLists(store, journal, lines);
  const profiles = createProfiles(store, accounts, journal, lists);
  const friends = createFriends(store, accounts, journal, lists, profiles);
  const membership = createMembership(store, journal);
  const views = createViews(store, journal, lines, profiles);
  const toRecord = createRecords(profiles, membership);
  const conversations: Conversations = createConversations(
    store,
    journal,
    lines,
    profiles,
    membership,
    views,
  );
  const messages = createMessages(
    store,
    journal,
    lines,
    profiles,
    friends,
    membership,
    views,
    toRecord,
  );
  const groups = createGroups(
    store,
    journal,
    lines,
    profiles,
    friends,
    membership,
    views,
    messages,
  );
  const search = createSearch(store, views, toRecord);
  const missedSince = createMissed(store, lists, conversations, groups, toRecord);
  const calls = createCalls(profiles, friends, conversations, messages, search, groups);

  /** Ends the account's session, also on a phone that is away just now. */
  const kick = (user: string, reason: KickType) => {
    devices.end(user, reason);
    lines.kick(user, reason);
  };
  accounts.onChanged(({ imUserId, status }) => {
    journal.change(() => views.faceChanged(imUserId));
    if (status !== 'active') kick(imUserId, TYPES.KICKED_OUT_REST_API);
  });

  /** Gives the time in ms at which the credentials end. */
  const authenticate = (credentials: ImCredentials): number => {
    const endsAt = signer.verify(credentials);
    if (accounts.byImUserId(credentials.userId)?.status !== 'active') {
      refuse('personNotFound', 'This account is not in use');
    }
    return endsAt;
  };

  /** Signs a line in; what was missed follows the answer, before anything new. */
  const login = (socket: WebSocket, request: Login['request']) => {
    const { SDKAppID, userID, userSig, deviceID, knownUpTo } = request;
    const endsAt = authenticate({ sdkAppId: SDKAppID, userId: userID, userSig });
    const isReturn = knownUpTo !== undefined;
    const endedBy = isReturn ? devices.endOf(userID, deviceID) : undefined;
    if (endedBy) {
      lines.refuse(socket, endedBy);
      return undefined;
    }
    // A phone that knows more than has ever happened has met another store.
    const isStrange = isReturn && knownUpTo > journal.revision();
    const missed = isReturn && !isStrange ? missedSince(userID, knownUpTo) : undefined;
    // While missed events are on their way, the phone knows no more than before.
    const upTo = isReturn && missed?.length ? knownUpTo : journal.revision();
    return {
      result: { userID, upTo, isGap: isReturn && !missed },
      begin() {
        if (!isReturn) {
          if (devices.endOf(userID, deviceID)) lines.kick(userID, TYPES.KICKED_OUT_MULT_DEVICE);
          devices.takeOver(userID, deviceID);
        }
        lines.open(userID, socket);
        lines.tellAll(userID, missed ?? []);
        const left = endsAt - Date.now();
        // Longer than any line stands; the next login will see.
        if (left > LONGEST_TIMER) return;
        const expiry = setTimeout(() => {
          if (lines.userOf(socket)) lines.kick(userID, TYPES.KICKED_OUT_USERSIG_EXPIRED);
        }, left);
        socket.once('close', () => clearTimeout(expiry));
      },
    };
  };

  const door = createDoor({
    userOf: lines.userOf,
    login,
    logout: lines.close,
    answer(user, call, request) {
      // The door has checked the request by the form of this very call.
      const handler = calls[call as keyof Handlers] as (
        user: string,
        request: unknown,
      ) => ServiceCalls[CallName]['result'];
      return handler(user, request);
    },
  });

  const write = (from: string, to: Receiver, draft: Draft, hasRead: boolean) =>
    journal.change(() =>
      'group' in to
        ? messages.toGroup(from, to.group, draft, { hasRead })
        : messages.toPerson(from, to.user, draft, { hasRead }),
    );

  return {
    people: { ...profiles, ...friends },
    groups,
    sdkAppId,
    isOnline: lines.isOnline,
    issueUserSig: signer.issue,
    authenticate,
    /** Calls back for each message to somebody who is not here and wants to be notified. */
    onUndelivered: messages.onUndelivered,
    kick,

    /** A message that the system itself writes: a notice, a card, a call signal. */
    sendCustom(
      to: Receiver,
      card: Record<string, unknown>,
      { from = SYSTEM_USER, isKept = true, description = '' } = {},
    ) {
      const payload: CustomPayload = { data: JSON.stringify(card), description, extension: '' };
      const draft = { type: TYPES.MSG_CUSTOM, payload };
      if (isKept || 'group' in to) write(from, to, draft, false);
      else messages.deliverOnly(from, { user: to.user, peer: from, isGroup: false }, draft);
    },
    sendText(from: string, to: string, text: string) {
      write(from, { user: to }, { type: TYPES.MSG_TEXT, payload: { text } }, false);
    },

    /** For seeds: what has happened before this machine was there. */
    at: journal.at,
    write: (from: string, to: Receiver, draft: Draft) => void write(from, to, draft, true),
    writeLongTalk: createBulkSeed(store, journal, views),
    /** For seeds and the core API: the same calls, with the same checks, as a phone makes. */
    as: <Name extends keyof Handlers>(
      user: string,
      name: Name,
      request: ServiceCalls[Name]['request'],
    ) => calls[name](user, request as never) as ServiceCalls[Name]['result'],

    attach: (server: Server) => door.attach(server),
    async close() {
      lines.closeAll();
      await door.close();
    },
  };
}
