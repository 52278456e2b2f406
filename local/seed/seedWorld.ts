import { createReadStream } from 'node:fs';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import type { Account } from '@/local/accounts/accounts';
import { writePastChats } from '@/local/ai/pastChats';
import { hashPassword } from '@/local/accounts/passwords';
import type { LocalContext } from '@/local/service';
import { TYPES } from '@/platform/im/constants';
import { SYSTEM_USER } from '@/local/im/people/profiles';
import { openTestWallet } from '@/local/wallet/testWallet';
import { everyKind, vornaNotices, type SeededMessage } from './everyKind';
import { longTalkMedia, mixedTalkMessage } from './longTalk';
import { keepMomentPictures, seedMoments } from './moments';
import { landscape, paintPng, portrait, type Picture } from './painter';
import { KNOWN_PASSWORD, seededPeople } from './people';
import { seedViolations } from './moderation';
import { planRedpackets } from './redpackets';
import { seedTasks } from './tasks';
import { seededFriendships, seededGroups, seededTalks, type Talk } from './talk';
import { prepareReplays, seedReplays } from './replays';
import { bindWallets, hashOfNewestPayment } from './wallets';

export const SEED_PASSWORD = process.env.VORNA_SEED_PASSWORD ?? KNOWN_PASSWORD;

const GROUP_AGE_S = 30 * 24 * 3600;
/** Long chats between Maya and her friends; `pace` is the seconds between two messages. */
const longTalks = [
  { friend: 'noor', count: 10_000, pace: 2400, endedHoursAgo: 20 },
  { friend: 'tom', count: 300, pace: 3600, endedHoursAgo: 72 },
];
const LOGO = join(import.meta.dirname, '..', '..', 'assets', 'brand', 'app-icon.png');
const PICTURE = { width: 720, height: 540 };

/** Fills a fresh machine with people who know each other. Does nothing where anybody lives already. */
export async function seedWorld(context: LocalContext): Promise<void> {
  if (context.accounts.byId(100001)) return;
  const prepared = await prepare(context);
  // In one transaction: if the first start is stopped, the next one writes everything.
  context.store.transaction(() => populate(context, prepared));
}

type Prepared = Awaited<ReturnType<typeof prepare>>;

/** Makes what takes a while before the transaction: pictures and password hashes. */
async function prepare(context: LocalContext) {
  const { files, settings } = context;
  const keep = async (picture: Picture, width: number, height: number) =>
    (await files.keep(Readable.from([paintPng(picture, width, height)]), 'image/png')).url;
  const faces = new Map<string, string>();
  for (const [index, { key, colors }] of seededPeople.entries()) {
    const tilt = ((index % 5) - 2) * 0.012;
    faces.set(key, await keep(portrait(colors[0], colors[1], tilt), 192, 192));
  }
  const groupPictures = new Map<string, string>();
  for (const { key, colors } of seededGroups) {
    const picture = landscape(colors[0], colors[1], key.length);
    groupPictures.set(key, await keep(picture, 192, 192));
  }
  const scenes = {
    dusk: await keep(landscape('#2B3A67', '#F2A65A', 2), PICTURE.width, PICTURE.height),
    morning: await keep(landscape('#8EC5FC', '#FBE3C8', 5), PICTURE.width, PICTURE.height),
  };
  return {
    faces,
    groupPictures,
    scenes,
    everything: await everyKind(files),
    moments: await keepMomentPictures(context),
    logo: (await files.keep(createReadStream(LOGO), 'image/png')).url,
    replays: await prepareReplays(files, settings),
    passwordHash: await hashPassword(SEED_PASSWORD),
    paymentHash: await hashOfNewestPayment(openTestWallet(settings.dataFolder)),
  };
}

function populate(context: LocalContext, prepared: Prepared) {
  const { faces, groupPictures, scenes, everything, moments, logo, replays, passwordHash } =
    prepared;
  const { accounts, im, gate, settings } = context;
  const people = new Map<string, Account>();
  for (const { key, colors: _colors, isOffered: _offered, ...details } of seededPeople) {
    const account = accounts.create({ ...details, profileImage: faces.get(key) });
    gate.sessions.setPassword(account, passwordHash);
    people.set(key, account);
  }
  const wallet = openTestWallet(settings.dataFolder);
  bindWallets(gate, wallet, people);
  seedReplays(context.store, replays, people);
  const idOf = (key: string) => {
    const account = people.get(key);
    if (!account) throw new Error(`Nobody here is called ${key}`);
    return account.imUserId;
  };

  for (const [one, other] of seededFriendships) {
    im.people.requestFriend(idOf(one), idOf(other));
    im.people.requestFriend(idOf(other), idOf(one));
  }
  const careful = { allowType: TYPES.ALLOW_TYPE_NEED_CONFIRM };
  for (const key of ['maya', 'leo', 'wen']) im.people.updateProfile(idOf(key), careful);
  im.people.requestFriend(idOf('grace'), idOf('maya'), {
    wording: 'Hi Maya, we met at the print fair!',
  });
  im.people.requestFriend(idOf('jonas'), idOf('leo'), { wording: 'Jonas from the hike' });
  // Maya and Leo accept friends at once, for people who are new here.
  const open = { allowType: TYPES.ALLOW_TYPE_ALLOW_ANY };
  for (const key of ['maya', 'leo']) im.people.updateProfile(idOf(key), open);

  const startedAt = Math.floor(Date.now() / 1000);
  const groupIDs = new Map<string, string>();
  for (const group of seededGroups) {
    const owner = idOf(group.owner);
    const avatar = groupPictures.get(group.key);
    const memberList = group.members.map((key) => ({ userID: idOf(key) }));
    const { name, type, admins = [], muted = [], announcement: content } = group;
    im.at(startedAt - GROUP_AGE_S, () => {
      const { groupID } = im.groups.create(owner, { name, type, avatar, memberList });
      for (const key of admins) {
        im.groups.setRole(owner, { groupID, userID: idOf(key), role: 'Admin' });
      }
      for (const key of muted) {
        im.groups.mute(owner, { groupID, userID: idOf(key), muteTime: 3 * GROUP_AGE_S });
      }
      if (content) {
        const announcement = { content, mentionAll: false };
        im.groups.changeSettings(owner, groupID, { announcement });
      }
      groupIDs.set(group.key, groupID);
    });
  }

  const media = longTalkMedia(everything.map(({ draft }) => draft));
  for (const { friend, ...talk } of longTalks) {
    const between = [idOf('maya'), idOf(friend)] as const;
    im.at(startedAt - talk.endedHoursAgo * 3600, () =>
      im.writeLongTalk({ ...talk, between, lineAt: (at) => mixedTalkMessage(at, media) }),
    );
    im.as(between[0], 'readConversation', { conversationID: `C2C${between[1]}` });
    im.as(between[1], 'readConversation', { conversationID: `C2C${between[0]}` });
  }
  for (const talk of seededTalks) tell(talk);
  tellEverything(everything);
  const payment = {
    txHash: prepared.paymentHash,
    amount: '21.7',
    symbol: 'TUSD',
    chainId: '31337',
    chainName: 'Harbor',
    fromAddress: wallet.accountOf('leo').address,
    otherUserId: idOf('leo'),
    txTime: new Date((startedAt - 24 * 3600) * 1000).toISOString(),
    explorerUrl: `${settings.webOrigin}/explorer/tx/${prepared.paymentHash}`,
  };
  const noticedAt = (startedAt - 23 * 3600) * 1000;
  const appealDeadlineAt = new Date(noticedAt + 7 * 24 * 3_600_000).toISOString();
  for (const [index, notice] of vornaNotices(payment, appealDeadlineAt).entries()) {
    const { card, description } = notice;
    im.at(startedAt - (26 - index) * 3600, () =>
      im.sendCustom({ user: idOf('maya') }, card, { description }),
    );
  }
  im.as(idOf('maya'), 'readConversation', { conversationID: `C2C${SYSTEM_USER}` });

  im.as(idOf('maya'), 'pinConversation', { conversationID: `C2C${idOf('leo')}`, isPinned: true });
  im.as(idOf('leo'), 'pinConversation', {
    conversationID: `GROUP${groupIDs.get('hike')}`,
    isPinned: true,
  });
  im.as(idOf('maya'), 'setRemindType', {
    conversationIDList: [`GROUP${groupIDs.get('books')}`],
    messageRemindType: TYPES.MSG_REMIND_ACPT_NOT_NOTE,
  });

  planRedpackets(context.store);
  seedTasks(context, people);
  seedMoments(context, people, moments, logo);
  const maya = people.get('maya');
  if (maya) {
    writePastChats(context.store, maya.id);
    seedViolations(context, maya, noticedAt);
  }

  function tellEverything(messages: readonly SeededMessage[]) {
    const [maya, amara] = [idOf('maya'), idOf('amara')];
    for (const [index, { from, draft, isRecalled }] of messages.entries()) {
      const [me, peer] = from === 'maya' ? [maya, amara] : [amara, maya];
      const time = startedAt - (190 + (messages.length - index) * 3) * 60;
      const ID = draft.ID ?? `everything-${index}`;
      im.at(time, () => {
        im.write(me, { user: peer }, { ...draft, ID });
        if (isRecalled) im.as(me, 'revokeMessage', { ID, conversationID: `C2C${peer}` });
      });
    }
    im.as(maya, 'readConversation', { conversationID: `C2C${amara}` });
    im.as(amara, 'readConversation', { conversationID: `C2C${maya}` });
  }

  function tell({ between, endedMinutesAgo, minutesBetween, lines, unreadBy = {} }: Talk) {
    const isGroup = 'group' in between;
    const groupID = isGroup ? (groupIDs.get(between.group) ?? '') : '';
    const present = isGroup
      ? seededGroups.flatMap(({ key, owner, members }) =>
          key === between.group ? [owner, ...members] : [],
        )
      : between;
    const conversationOf = (reader: string) => {
      if (isGroup) return `GROUP${groupID}`;
      return `C2C${idOf(present.find((key) => key !== reader) ?? reader)}`;
    };
    lines.forEach((line, index) => {
      const left = lines.length - 1 - index;
      for (const key of present) {
        // Everybody has read up to their own mark, which the last lines pass.
        if (left + 1 === (unreadBy[key] ?? 0)) {
          im.as(idOf(key), 'readConversation', { conversationID: conversationOf(key) });
        }
      }
      const isPicture = line.startsWith('#');
      const [speaker = '', ...rest] = line.replace(/^#/, '').split(': ');
      const text = rest.join(': ');
      const time = startedAt - (endedMinutesAgo + left * minutesBetween) * 60;
      const url = text === 'morning' ? scenes.morning : scenes.dusk;
      const message = isPicture
        ? {
            type: TYPES.MSG_IMAGE,
            payload: {
              imageFormat: 'png',
              imageInfoArray: [1, 2, 3].map((type) => ({ type, url, ...PICTURE })),
            },
          }
        : { type: TYPES.MSG_TEXT, payload: { text } };
      const other = present.find((key) => key !== speaker) ?? speaker;
      const to = isGroup ? { group: groupID } : { user: idOf(other) };
      im.at(time, () => im.write(idOf(speaker), to, message));
    });
    for (const key of present) {
      if (unreadBy[key]) continue;
      im.as(idOf(key), 'readConversation', { conversationID: conversationOf(key) });
    }
  }
}
