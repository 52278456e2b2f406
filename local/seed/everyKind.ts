import { readFile } from 'node:fs/promises';
import { Readable } from 'node:stream';
import type { FileStore } from '@/local/files/fileStore';
import { MessageQuoteTypeEnum, TYPES } from '@/platform/im/constants';
import type { IMMessage, MessageReply } from '@/platform/im/models/messages';
import type { ImageInfo } from '@/platform/im/models/payloads';
import type { OutgoingMessage } from '@/platform/im/protocol';
import { landscape, paintPng } from './painter';
import { NOTICED_VIOLATION } from './moderation';

type Draft = Pick<OutgoingMessage, 'type' | 'payload'> &
  Partial<Pick<OutgoingMessage, 'ID' | 'cloudCustomData'>>;

export interface SeededMessage {
  from: 'maya' | 'amara';
  draft: Draft;
  isRecalled?: boolean;
}

/** Made with flite and a few hundred painted frames. */
const mediaFile = (name: string) => readFile(new URL(`./media/${name}`, import.meta.url));

/** A wide, a tall, a tiny and a square one beside an ordinary one. */
const PICTURES = [
  { width: 800, height: 600, from: '#3A506B', to: '#F4B393', seed: 1 },
  { width: 1500, height: 300, from: '#8EC5FC', to: '#F9E7C4', seed: 4 },
  { width: 300, height: 1300, from: '#2B2D42', to: '#EF8354', seed: 7 },
  { width: 48, height: 48, from: '#A8E6A1', to: '#3E9F6B', seed: 2 },
  { width: 560, height: 560, from: '#5B4B8A', to: '#F7C59F', seed: 9 },
] as const;

const MATERIALS = [
  'Material,Pieces,Price',
  'Larch board 27 × 145 mm,86,1290',
  'Handmade brick,1400,2380',
  'Lime mortar 25 kg,32,416',
].join('\n');

/** A message inside a forwarded history, as the phone that forwarded it wrote it down. */
const passedOn = (from: string, nick: string, text: string): IMMessage => ({
  ID: `passed-on-${text.length}`,
  conversationID: `C2C${from}`,
  conversationType: TYPES.CONV_C2C,
  flow: 'in',
  from,
  to: '',
  nick,
  nameCard: '',
  avatar: '',
  time: Math.floor(Date.now() / 1000) - 26 * 3600,
  status: 'success',
  isRevoked: false,
  isDeleted: false,
  isPeerRead: true,
  cloudCustomData: '',
  type: TYPES.MSG_TEXT,
  payload: { text },
});

/** A chat of two people with every kind of message, in the order in which they were sent. */
export async function everyKind(files: FileStore): Promise<SeededMessage[]> {
  const keep = async (bytes: Uint8Array, type: string, name?: string) =>
    files.keep(Readable.from([bytes]), type, { name });
  const text = (from: SeededMessage['from'], words: string, more: Partial<Draft> = {}) => ({
    from,
    draft: { type: TYPES.MSG_TEXT, payload: { text: words }, ...more },
  });
  const card = (
    from: SeededMessage['from'],
    data: Record<string, unknown>,
    description = '',
  ): SeededMessage => ({
    from,
    draft: {
      type: TYPES.MSG_CUSTOM,
      payload: { data: JSON.stringify(data), description, extension: '' },
    },
  });
  const voice = async (from: SeededMessage['from'], name: string, second: number) => {
    const { url, size } = await keep(await mediaFile(name), 'audio/mp4');
    return { from, draft: { type: TYPES.MSG_AUDIO, payload: { url, second, size } } };
  };

  const pictures: SeededMessage[] = [];
  for (const [index, { width, height, from, to, seed }] of PICTURES.entries()) {
    const { url, size } = await keep(
      paintPng(landscape(from, to, seed, width / height), width, height),
      'image/png',
    );
    const imageInfoArray: ImageInfo[] = [1, 2, 3].map((type) => ({
      type,
      url,
      width,
      height,
      size,
    }));
    pictures.push({
      from: 'amara',
      draft: {
        ID: `pavilion-picture-${index + 1}`,
        type: TYPES.MSG_IMAGE,
        payload: { imageFormat: 'png', imageInfoArray },
      },
    });
  }
  const video = await keep(await mediaFile('boat.mp4'), 'video/mp4');
  const snapshot = await keep(await mediaFile('boat.jpg'), 'image/jpeg');
  const list = await keep(Buffer.from(MATERIALS), 'text/csv', 'Pavilion materials.csv');

  const answerTo: MessageReply = {
    version: 1,
    messageID: 'pavilion-picture-1',
    messageAbstract: '[Image]',
    messageSender: 'Amara Okafor',
    messageType: MessageQuoteTypeEnum.TYPE_IMAGE,
    messageTime: 0,
    messageSequence: 0,
  };
  const quoting = (messageReply: Partial<MessageReply>) => ({
    cloudCustomData: JSON.stringify({ messageReply: { ...answerTo, ...messageReply } }),
  });

  return [
    text('amara', 'I accepted your friend request. We can chat now.', {
      cloudCustomData: JSON.stringify({ vornaFriendshipGreeting: 'accepted' }),
    }),
    text(
      'amara',
      'The plans of the pavilion are at https://example.com/plans/pavilion?sheet=3 now',
      {
        ID: 'pavilion-plans',
      },
    ),
    text('maya', 'Reading them on the train [TUIEmoji_Like][TUIEmoji_Coffee]'),
    { ...text('maya', 'Isn’t the roof too flat?'), isRecalled: true },
    ...pictures,
    text('maya', 'The first one should hang in your office', quoting({})),
    text(
      'amara',
      'Page 3 has the roof, by the way',
      quoting({
        messageID: 'pavilion-plans',
        messageAbstract:
          'The plans of the pavilion are at https://example.com/plans/pavilion?sheet=3',
        messageType: MessageQuoteTypeEnum.TYPE_TEXT,
      }),
    ),
    await voice('amara', 'timber.m4a', 6),
    await voice('maya', 'onMyWay.m4a', 3),
    {
      from: 'amara',
      draft: {
        type: TYPES.MSG_VIDEO,
        payload: {
          videoUrl: video.url,
          videoFormat: 'mp4',
          videoSecond: 6,
          videoSize: video.size,
          snapshotUrl: snapshot.url,
          snapshotWidth: 640,
          snapshotHeight: 360,
        },
      },
    },
    {
      from: 'amara',
      draft: {
        type: TYPES.MSG_FILE,
        payload: { fileName: 'Pavilion materials.csv', fileSize: list.size, fileUrl: list.url },
      },
    },
    {
      from: 'amara',
      draft: {
        type: TYPES.MSG_LOCATION,
        payload: { description: 'Workshop, Broad Street 114', latitude: 6.4541, longitude: 3.3947 },
      },
    },
    {
      from: 'maya',
      draft: { type: TYPES.MSG_FACE, payload: { index: 3, data: 'cat-love@2x.png' } },
    },
    {
      from: 'maya',
      draft: {
        type: TYPES.MSG_MERGER,
        payload: {
          title: 'Chat history of Maya Lindqvist and Leo Tanaka',
          abstractList: [
            'Leo Tanaka: Did you print the photos?',
            'Maya Lindqvist: Two of them!',
            'Maya Lindqvist: The one with the lighthouse came out really warm',
          ],
          compatibleText: '[Chat History]',
          messageList: [
            passedOn('leo', 'Leo Tanaka', 'Did you print the photos?'),
            passedOn('maya', 'Maya Lindqvist', 'Two of them!'),
            passedOn('maya', 'Maya Lindqvist', 'The one with the lighthouse came out really warm'),
          ],
        },
      },
    },
    card('amara', {
      elemType: 'live',
      sessionId: 'pavilion-opening',
      title: 'Opening of the pavilion, with a walk through every room',
      hostName: 'Amara Okafor',
    }),
    card('maya', {
      elemType: 'replay',
      replayId: 'night-train',
      title: 'Last light from the night train',
      hostName: 'Maya Lindqvist',
      durationSec: 26,
    }),
    card('amara', { businessID: 'av_call' }, 'Missed voice call'),
    card('amara', { businessID: 'example_poll' }, 'Poll: brick or timber?'),
    text('amara', 'The model is finally standing on its own'),
    text('maya', 'It looks like it could just walk off the table'),
    text('amara', 'Please no, the jury is on Thursday'),
    text('maya', 'Fingers crossed 🤞'),
  ];
}

interface SeededNotice {
  card: Record<string, unknown>;
  description?: string;
}

/** Vorna's notices to Maya, the last one about a payment on one of this machine's chains. */
export const vornaNotices = (
  payment: Record<string, string>,
  appealDeadlineAt: string,
): SeededNotice[] => [
  { card: { businessID: 'vorna_ix_notice', version: 1, kind: 'daily_reminder' } },
  { card: { businessID: 'vorna_ix_notice', version: 1, kind: 'lottery_win', points: 20 } },
  {
    card: {
      businessID: 'vorna_moderation_notice',
      version: 1,
      kind: 'report_outcome',
      reportId: 318,
      outcome: 'actioned',
      reason: 'spam',
      targetNickname: 'Free Coins 24/7',
      targetUserId: 100999,
    },
  },
  {
    card: {
      businessID: 'vorna_moderation_notice',
      version: 1,
      kind: 'report_target',
      reportId: 322,
      reason: 'other',
      penaltyAction: 'hide_content',
      adminNote: 'The picture shows somebody else’s ticket code.',
      violationId: NOTICED_VIOLATION,
      canAppeal: true,
      appealDeadlineAt,
    },
  },
  {
    card: { businessID: 'vorna_wallet_receive', ...payment },
  },
];
