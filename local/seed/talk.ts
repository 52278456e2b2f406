/*
 * Holds the made-up life of a circle of people: their groups, the chats in these groups and
 * between pairs, and who is friends with whom. People go by short keys such as 'maya' and groups
 * by their own key, so the three exported lists fit together only while these strings match.
 * Nothing here writes to a store. The chat of the street group is computed when the module loads;
 * the others are written out.
 */
import { longTalkLine } from './longTalk';

/** The chats of the seeded people. Times are minutes ago, in order. */
export interface Talk {
  /** Two people, or a group. */
  between: [string, string] | { group: string };
  /** When the last line was said. */
  endedMinutesAgo: number;
  /**
   * Counted back from the end: eight lines two minutes apart that end 6 minutes ago begin 6 + 7 ×
   * 2 = 20 minutes ago.
   */
  minutesBetween: number;
  /** "name: text"; a text that begins with "#" is a picture, with "^" an animated emoji's code. */
  lines: string[];
  /** How many of the last lines each person has not read. */
  unreadBy?: Record<string, number>;
}

/**
 * People stand here by key. The owner is left out of the members, while admins and muted name
 * people who are among them; a new group should keep to the same split.
 */
export interface SeededGroup {
  /**
   * A talk's `between.group` refers to this key, so the two change together.
   */
  key: string;
  name: string;
  type: 'Private' | 'Public';
  owner: string;
  members: string[];
  admins?: string[];
  muted?: string[];
  announcement?: string;
  colors: [string, string];
}

/**
 * The order counts: the first is the owner of the street group and the rest are its members. The
 * length counts too, since the talk steps through the list by 7; with seven names, one person
 * would speak for ten turns on end.
 */
const NEIGHBOURS = [
  'amara',
  'tom',
  'leo',
  'noor',
  'sofia',
  'jonas',
  'maya',
  'wen',
  'grace',
  'yifan',
];

export const seededGroups: SeededGroup[] = [
  {
    key: 'hike',
    name: 'Saturday hikers 🥾',
    type: 'Public',
    owner: 'maya',
    members: ['leo', 'tom', 'amara', 'noor', 'jonas', 'haoran'],
    admins: ['leo'],
    muted: ['jonas'],
    announcement: 'We meet at platform 4 at 8:40. Bring water, the kiosk is closed until May.',
    colors: ['#A8E6A1', '#3E9F6B'],
  },
  {
    key: 'books',
    name: '读书小组',
    type: 'Public',
    owner: 'wen',
    members: ['haoran', 'yifan', 'xiaoyu', 'maya', 'noor'],
    admins: ['xiaoyu'],
    announcement: '本月共读《城南旧事》，周日晚八点聊前六章。',
    colors: ['#FFD6A5', '#E07A5F'],
  },
  {
    key: 'street',
    name: 'Harbour Street neighbours',
    type: 'Public',
    owner: 'amara',
    members: NEIGHBOURS.slice(1),
    admins: ['tom'],
    colors: ['#C3CFE2', '#5F6CAF'],
  },
  {
    key: 'flat',
    name: 'Flat 3B',
    type: 'Private',
    owner: 'leo',
    members: ['maya', 'sofia'],
    colors: ['#BDE0FE', '#5B8DEF'],
  },
];

/** A group in which many write, often twice in a row. */
const neighboursTalk: Talk = {
  between: { group: 'street' },
  endedMinutesAgo: 70,
  minutesBetween: 4,
  lines: Array.from({ length: 160 }, (_, index) => {
    // The fourth line of every five borrows the turn before it, so its speaker writes twice: index
    // 3 becomes turn 2, while index 4 stays turn 4.
    const turn = index - (index % 5 === 3 ? 1 : 0);
    // Ten turns in steps of 7 point at ten different places, and the division moves the start on
    // by one for the next ten. Turns 0, 1, 2 and 4 give places 0, 7, 4 and 8: amara, wen, sofia
    // and grace. Turn 10 gives 71 % 10 = 1, tom. The text goes by index, so a doubled speaker does
    // not ask for the same line twice.
    return `${NEIGHBOURS[(turn * 7 + Math.floor(turn / 10)) % NEIGHBOURS.length]}: ${longTalkLine(index)}`;
  }),
};

/**
 * Speakers belong to the chat in which they write, and Jonas, muted among the hikers, says nothing
 * there. Unread counts cover only lines that others have said: Maya's 2 with Leo are his last two.
 * The sign for a picture stands before the name, as in "#maya: dusk", so it has to come off before
 * the name is read.
 */
export const seededTalks: Talk[] = [
  neighboursTalk,
  {
    between: ['maya', 'leo'],
    endedMinutesAgo: 6,
    minutesBetween: 2,
    lines: [
      'leo: Did you print the photos from the coast?',
      'maya: Two of them! The one with the lighthouse came out really warm',
      '#maya: dusk',
      'leo: Oh wow. That goes on the wall.',
      'maya: Frame is your job then 😄',
      'leo: Deal. I have oak left from the shelf.',
      'leo: Are we still on for Saturday? I can bring the stove',
      'leo: And Tom asked if there is room in the car',
    ],
    unreadBy: { maya: 2 },
  },
  {
    between: ['maya', 'wen'],
    endedMinutesAgo: 95,
    minutesBetween: 4,
    lines: [
      'wen: 上次你说的那家咖啡馆叫什么名字？',
      'maya: 叫 “Lilla Kafferosteriet”，在老城那边',
      'wen: 记下了！下个月出差正好路过',
      'maya: 太好了，到时候我带你去',
      'wen: 一言为定 ☕️',
    ],
  },
  {
    between: ['maya', 'sofia'],
    endedMinutesAgo: 1500,
    minutesBetween: 11,
    lines: [
      'sofia: Vienna tonight, then two days off!',
      'maya: How is the shoulder?',
      'sofia: Better. The new strap helps.',
      'sofia: I left a ticket for you at the door for the 9th',
      'maya: You are the best. I will bring the loud friends.',
    ],
  },
  {
    between: ['maya', 'tom'],
    endedMinutesAgo: 3000,
    minutesBetween: 3,
    lines: [
      'tom: Which route did you take around the lake?',
      'maya: The north side, less road. 11.4 km in total',
      'tom: Perfect, thanks!',
    ],
  },
  {
    between: ['leo', 'haoran'],
    endedMinutesAgo: 40,
    minutesBetween: 5,
    lines: [
      'haoran: The hinge you drew works. Printed it last night.',
      'leo: At 0.2 mm?',
      'haoran: 0.16, then a bit of sandpaper',
      'leo: Send me a photo when it is on the lamp',
      '#haoran: dusk',
      'haoran: 完工 🎉',
    ],
    unreadBy: { leo: 2 },
  },
  {
    between: ['leo', 'sofia'],
    endedMinutesAgo: 620,
    minutesBetween: 6,
    lines: [
      'sofia: Can you water the basil while I am away?',
      'leo: Already did. It is taller than the cat now.',
      'sofia: 😂 Tell the cat I miss her',
    ],
  },
  {
    between: ['wen', 'haoran'],
    endedMinutesAgo: 18,
    minutesBetween: 3,
    lines: [
      'haoran: 周末青城山，要不要一起？',
      'wen: 天气预报说有小雨',
      'haoran: 下雨的山更好看，带件薄外套就行',
      'wen: 那我周五下班直接过去',
      'haoran: 好，我去车站接你',
      'haoran: 对了，带上你那本书，路上可以聊',
    ],
    unreadBy: { wen: 1 },
  },
  {
    between: ['wen', 'xiaoyu'],
    endedMinutesAgo: 320,
    minutesBetween: 8,
    lines: [
      'xiaoyu: 封面画好了，你看看颜色会不会太亮',
      '#xiaoyu: morning',
      'wen: 很喜欢！天空可以再淡一点点',
      'xiaoyu: 收到，晚上改好发你',
    ],
  },
  {
    between: ['haoran', 'yifan'],
    endedMinutesAgo: 700,
    minutesBetween: 5,
    lines: [
      'yifan: 新到一批耶加雪菲，给你留了半磅',
      'haoran: 太及时了，家里刚喝完',
      'yifan: 下午来店里，给你冲一杯',
    ],
  },
  {
    between: { group: 'hike' },
    endedMinutesAgo: 22,
    minutesBetween: 3,
    lines: [
      'maya: Saturday plan: ridge path, lunch at the hut, back by five',
      'tom: In! I am bringing flatbread',
      'amara: Is there shade? I burn like paper',
      'leo: Mostly forest until the hut, then open',
      'noor: I can take two people from the station',
      'haoran: I land Friday night, count me in',
      '#leo: dusk',
      'leo: This is from the hut last October',
      'amara: Ok sold.',
      'tom: Who has the big first-aid kit?',
    ],
    unreadBy: { maya: 3, leo: 1 },
  },
  {
    between: { group: 'books' },
    endedMinutesAgo: 250,
    minutesBetween: 6,
    lines: [
      'wen: 大家读到第几章了？',
      'yifan: 刚读完第四章，英子和秀贞那段看哭了',
      'xiaoyu: 我画了一张胡同的小图，周日带来',
      'maya: 我读得慢，查了好多词，但很喜欢',
      'wen: 慢慢来，能读中文原版已经很厉害了',
      'haoran: 周日八点，我来准备茶',
    ],
    unreadBy: { haoran: 0, wen: 1 },
  },
  {
    between: { group: 'flat' },
    endedMinutesAgo: 1100,
    minutesBetween: 9,
    lines: [
      'leo: The heating man comes Wednesday between 8 and 12',
      'maya: I work from home, I will let him in',
      'sofia: 🙏',
    ],
  },
];

/**
 * Each pair stands once, in one direction. Every chat between two people above has its pair here,
 * while some pairs, such as Leo and Wen, have no chat yet. Grace and Jonas have no friends here,
 * though both speak in the street group.
 */
export const seededFriendships: [string, string][] = [
  ['maya', 'leo'],
  ['maya', 'wen'],
  ['maya', 'amara'],
  ['maya', 'sofia'],
  ['maya', 'tom'],
  ['maya', 'noor'],
  ['leo', 'haoran'],
  ['leo', 'sofia'],
  ['leo', 'tom'],
  ['wen', 'haoran'],
  ['wen', 'xiaoyu'],
  ['wen', 'yifan'],
  ['haoran', 'yifan'],
  ['haoran', 'xiaoyu'],
  ['leo', 'wen'],
];
