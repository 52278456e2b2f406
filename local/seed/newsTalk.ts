import type { NewsDraft } from '@/local/discover/news';

interface SeededNews extends Omit<NewsDraft, 'publishedAt' | 'coverUrl'> {
  hoursAgo: number;
  /** One of the seeded pictures. */
  cover?: string;
}

const flash = { kind: 'flash', category: 'city' } as const;
const article = { kind: 'article', category: 'life' } as const;

/** The eldest first. */
export const seededNews: readonly SeededNews[] = [
  {
    ...flash,
    language: 'en',
    hoursAgo: 30,
    sourceName: 'Harbour Post',
    title: 'Night ferries run until two on weekends',
    summary: 'The harbour company answers a petition by 4,000 residents. Tickets stay the same.',
    body: '<p>From this weekend on, ferries between the old harbour and the north shore leave every half hour until two in the morning.</p><p>The harbour company answers a petition that 4,000 residents had signed. Tickets cost the same as by day.</p>',
  },
  {
    ...flash,
    language: 'zh',
    hoursAgo: 30,
    sourceName: '港口日报',
    title: '周末夜间渡轮延长至凌晨两点',
    summary: '四千名居民联名请愿后，港务公司宣布延长班次，票价不变。',
    body: '<p>从本周末起，老港与北岸之间的渡轮每半小时一班，运行至凌晨两点。</p><p>此前有四千名居民联名请愿。票价与白天相同。</p>',
  },
  {
    ...flash,
    language: 'en',
    hoursAgo: 12,
    sourceName: 'Open Science Weekly',
    title: 'School telescope finds a comet that was thought lost',
    summary: 'Three pupils compared plates from 1987 with their own pictures and saw a dot move.',
    body: '<p>Three pupils compared plates from 1987 with pictures of their school’s own telescope. One dot had moved.</p><p>Two observatories have since confirmed the orbit. The comet will be seen without glasses in nine years.</p>',
  },
  {
    ...flash,
    language: 'zh',
    hoursAgo: 12,
    sourceName: '开放科学周刊',
    title: '中学望远镜找回“失踪”的彗星',
    summary: '三名学生对比 1987 年的底片与自己的照片，发现有一个点移动了。',
    body: '<p>三名学生对比了 1987 年的底片与学校望远镜拍下的照片，发现其中一个点移动了。</p><p>两座天文台已确认其轨道。九年后，肉眼即可看见这颗彗星。</p>',
  },
  {
    ...flash,
    language: 'en',
    hoursAgo: 3,
    sourceName: 'Vorna News',
    title: 'Rain until Thursday, then a week of sun',
    summary: 'Take the long way home on Friday.',
    body: '<p>A band of rain stays until Thursday evening. Behind it lies a week of dry, clear air.</p><p><strong>Take the long way home on Friday.</strong></p>',
  },
  {
    ...flash,
    language: 'zh',
    hoursAgo: 3,
    sourceName: 'Vorna 快讯',
    title: '降雨持续至周四，随后迎来一周晴天',
    summary: '周五下班，不妨绕远路回家。',
    body: '<p>降雨带将停留至周四傍晚，随后是一整周干爽晴朗的天气。</p><p><strong>周五下班，不妨绕远路回家。</strong></p>',
  },

  {
    ...article,
    language: 'en',
    hoursAgo: 200,
    sourceName: 'Slow Kitchen',
    cover: 'bread',
    title: 'Forty loaves: what a starter teaches',
    summary: 'A baker’s notes on patience, salt and listening to dough.',
    body: '<p>The first loaf was a stone. The second was a better stone.</p><h2>Listen before you knead</h2><p>Dough tells you when it is ready: it stops clinging to your hands and begins to hold on to itself.</p><ul><li>Keep the room at 24 °C.</li><li>Salt goes in last.</li><li>Write down what went wrong.</li></ul><p>Loaf forty has a crust that sings while it cools. So will yours.</p>',
  },
  {
    ...article,
    language: 'zh',
    hoursAgo: 200,
    sourceName: '慢厨房',
    cover: 'bread',
    title: '四十个面包教会我的事',
    summary: '一位面包师关于耐心、盐与聆听面团的笔记。',
    body: '<p>第一个面包像石头。第二个，是更好的石头。</p><h2>先聆听，再揉面</h2><p>面团会告诉你它准备好了：它不再粘手，而是开始抱紧自己。</p><ul><li>室温保持在 24 °C。</li><li>最后放盐。</li><li>把失败写下来。</li></ul><p>第四十个面包冷却时，外皮会唱歌。你的也会。</p>',
  },
  {
    ...article,
    language: 'en',
    hoursAgo: 120,
    sourceName: 'Plain Streets',
    cover: 'bricks',
    title: 'Why old walls breathe',
    summary: 'Lime, rain and a hundred years of small repairs.',
    body: '<p>An old wall is never dry. It takes the rain in and gives it back.</p><h2>Soft mortar, hard bricks</h2><p>Lime yields where cement cracks. That is why a wall of 1911 can lean a little and stay.</p><blockquote>Repair it with what it is made of.</blockquote>',
  },
  {
    ...article,
    language: 'zh',
    hoursAgo: 120,
    sourceName: '街巷',
    cover: 'bricks',
    title: '老墙为什么会呼吸',
    summary: '石灰、雨水，和一百年的小修小补。',
    body: '<p>老墙从来不是干的。它把雨水收进来，再还回去。</p><h2>软灰浆，硬砖头</h2><p>水泥会开裂的地方，石灰会让步。所以 1911 年的墙可以微微倾斜，却依然站着。</p><blockquote>用它本来的材料去修它。</blockquote>',
  },
  {
    ...article,
    language: 'en',
    hoursAgo: 26,
    sourceName: 'Night Notes',
    cover: 'aurora',
    title: 'How to see the northern lights without a plan',
    summary: 'Warm socks, a dark road and the courage to wait.',
    body: '<p>Forecasts help. Waiting helps more.</p><h2>Leave the city behind</h2><p>Half an hour by car is enough. Turn off every light, also the one in your hand, and give your eyes twenty minutes.</p><p>When it begins, you will think it is a cloud. Then the cloud will move like a curtain.</p><h2>Take one picture</h2><p>Then put the phone away. The sky does not repeat itself.</p>',
  },
  {
    ...article,
    language: 'zh',
    hoursAgo: 26,
    sourceName: '夜记',
    cover: 'aurora',
    title: '不做计划，也能看到极光',
    summary: '厚袜子、一条黑暗的路，和等待的勇气。',
    body: '<p>预报有用，等待更有用。</p><h2>离开城市</h2><p>开车半小时就够了。关掉所有的灯，包括手里的那一盏，给眼睛二十分钟。</p><p>它开始的时候，你会以为是一朵云。然后，那朵云会像窗帘一样飘动。</p><h2>只拍一张</h2><p>然后收起手机。天空从不重复自己。</p>',
  },
];
