export interface SeededPerson {
  key: string;
  name: string;
  email: string;
  vornaId: string;
  description: string;
  gender: 'male' | 'female';
  region: string;
  /** Shown on the sign-in page of this machine. */
  isOffered?: boolean;
  colors: [string, string];
}

/** Theirs, unless `VORNA_SEED_PASSWORD` names another when they move in. Everybody can read it here. */
export const KNOWN_PASSWORD = 'vorna-demo';

/** The people who live on a fresh machine. */
export const seededPeople: SeededPerson[] = [
  {
    key: 'maya',
    name: 'Maya Lindqvist',
    email: 'maya@vorna.local',
    vornaId: 'maya_lind',
    description: 'Photos, trains, too much coffee',
    gender: 'female',
    region: '瑞典 Stockholm Solna',
    isOffered: true,
    colors: ['#FF9A76', '#E85D75'],
  },
  {
    key: 'leo',
    name: 'Leo Tanaka',
    email: 'leo@vorna.local',
    vornaId: 'leo_tanaka',
    description: 'Builds things that fold',
    gender: 'male',
    region: '日本 Ōsaka Sakai',
    isOffered: true,
    colors: ['#5AB0FF', '#3D6DE0'],
  },
  {
    key: 'wen',
    name: '陈文静',
    email: 'wen@vorna.local',
    vornaId: 'wenjing_c',
    description: '慢慢走，欣赏啊',
    gender: 'female',
    region: '中国 浙江省 杭州市',
    isOffered: true,
    colors: ['#7AD9B8', '#2E9E86'],
  },
  {
    key: 'haoran',
    name: '李浩然',
    email: 'haoran@vorna.local',
    vornaId: 'haoran_li',
    description: '周末爬山，平时写代码',
    gender: 'male',
    region: '中国 四川省 成都市',
    isOffered: true,
    colors: ['#FFD66B', '#F2994A'],
  },
  {
    key: 'amara',
    name: 'Amara Okafor',
    email: 'amara@vorna.local',
    vornaId: 'amara_okf',
    description: 'Architect. Ask me about bricks.',
    gender: 'female',
    region: 'Nigeria · Lagos',
    colors: ['#C79BFF', '#7B5CD6'],
  },
  {
    key: 'tom',
    name: 'Tom Becker',
    email: 'tom@vorna.local',
    vornaId: 'tom_becker',
    description: 'Runs slowly, cooks quickly',
    gender: 'male',
    region: '德国 Saxony Leipzig',
    colors: ['#8FD3F4', '#3A8FB7'],
  },
  {
    key: 'sofia',
    name: 'Sofia Reyes',
    email: 'sofia@vorna.local',
    vornaId: 'sofia_reyes',
    description: 'Cellist on tour',
    gender: 'female',
    region: '墨西哥 Yucatán Mérida',
    colors: ['#FFB3C6', '#D6457A'],
  },
  {
    key: 'yifan',
    name: '张一凡',
    email: 'yifan@vorna.local',
    vornaId: 'yifan_zhang',
    description: '咖啡师，也卖豆子',
    gender: 'male',
    region: '中国 上海市 市辖区',
    colors: ['#D7B894', '#8A5A3B'],
  },
  {
    key: 'noor',
    name: 'Noor Haddad',
    email: 'noor@vorna.local',
    vornaId: 'noor_haddad',
    description: 'Reading in three languages',
    gender: 'female',
    region: '约旦 Amman Amman',
    colors: ['#9BE7C4', '#3F9C74'],
  },
  {
    key: 'jonas',
    name: 'Jonas Vik',
    email: 'jonas@vorna.local',
    vornaId: 'jonas_vik',
    description: '',
    gender: 'male',
    region: '挪威 Vestland Bergen',
    colors: ['#B8C6DB', '#5D7290'],
  },
  {
    key: 'xiaoyu',
    name: '林小雨',
    email: 'xiaoyu@vorna.local',
    vornaId: 'xiaoyu_lin',
    description: '插画 / 猫 / 雨天',
    gender: 'female',
    region: '中国 福建省 厦门市',
    colors: ['#A9C9FF', '#7C83FD'],
  },
  {
    key: 'grace',
    name: 'Grace Park',
    email: 'grace@vorna.local',
    vornaId: 'grace_park',
    description: 'New here, say hi',
    gender: 'female',
    region: '韩国 Busan Busan',
    colors: ['#FFE29F', '#FF719A'],
  },
  // Has just signed up: knows nobody and has written nothing.
  {
    key: 'ines',
    name: 'Inês Duarte',
    email: 'ines@vorna.local',
    vornaId: 'ines_duarte',
    description: '',
    gender: 'female',
    region: '葡萄牙 Porto Matosinhos',
    colors: ['#84FAB0', '#8FD3F4'],
  },
];
