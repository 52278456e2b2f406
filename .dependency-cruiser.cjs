// The rooms of the house and the way the arrows point: app → rooms → foundation → platform.
const ROOMS = 'chat|social|wallet|redpacket|live|calls|discover|tasks|ai|moderation|settings';

/** What screens are drawn with. */
const GROUND = [
  '(@types/)?react(-dom)?',
  'react-native(-(gesture-handler|reanimated|safe-area-context|svg|web))?',
  '@react-navigation/[^/]+',
  '@legendapp/list',
  '@tanstack/react-query',
  '@expo/vector-icons',
  'expo(-(image|linear-gradient|status-bar))?',
  'qr',
  'zod',
];

/** @type {import('dependency-cruiser').IConfiguration} */
module.exports = {
  forbidden: [
    {
      name: 'no-cycles',
      severity: 'error',
      from: {},
      to: { circular: true },
    },
    {
      name: 'rooms-do-not-know-the-app',
      severity: 'error',
      from: { path: `^(${ROOMS}|foundation|platform)/` },
      to: { path: '^app/' },
    },
    {
      name: 'foundation-knows-no-room',
      severity: 'error',
      from: { path: '^(foundation|platform)/' },
      to: { path: `^(${ROOMS})/` },
    },
    {
      name: 'platform-stands-alone',
      comment:
        'The pure mechanisms in foundation/flow import nothing and serve everybody, as do those that read records.',
      severity: 'error',
      from: { path: '^platform/' },
      to: {
        path: '^foundation/',
        pathNot: '^foundation/(flow/|(api/records|schemas/schemas)\\.ts$)',
      },
    },
    {
      name: 'flow-imports-nothing',
      severity: 'error',
      from: { path: '^foundation/flow/', pathNot: '\\.test\\.ts$' },
      to: { path: '^(app|foundation|platform)/', pathNot: '^foundation/flow/' },
    },
    {
      name: 'services-share-only-the-protocol',
      comment:
        'What runs on the server and what runs on the phone meet in the protocol alone, its words and records.',
      severity: 'error',
      from: { path: '^local/' },
      to: {
        path: `^(app|foundation|platform|${ROOMS})/`,
        pathNot:
          '^platform/(im/(protocol|constants|models/\\w+|conversationIds|customPayload|stickerNames|engine/basicEmoji)|streams/frames|liveRooms/absence)\\.ts$',
      },
    },
    {
      name: 'phone-knows-no-service',
      severity: 'error',
      from: { path: `^(app|foundation|platform|${ROOMS})/` },
      to: { path: '^local/' },
    },
    {
      name: 'records-have-one-door',
      comment: 'foundation/storage/ has the list of what is kept on the device.',
      severity: 'error',
      from: {
        path: `^(app|foundation|${ROOMS})/`,
        pathNot: '^foundation/storage/|\\.test\\.tsx?$',
      },
      to: { path: '^platform/storage/' },
    },
    {
      name: 'vendors-live-in-platform',
      comment:
        'Outside of platform/ stands only what screens are drawn with and read their data by.',
      severity: 'error',
      from: { path: `^(app|foundation|${ROOMS})/`, pathNot: '\\.test\\.tsx?$' },
      to: { path: 'node_modules/', pathNot: `node_modules/(${GROUND.join('|')})/` },
    },
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    exclude: { path: '^(dist|android)/' },
    tsPreCompilationDeps: true,
    tsConfig: { fileName: 'tsconfig.json' },
    enhancedResolveOptions: {
      exportsFields: ['exports'],
      conditionNames: ['import', 'require', 'node', 'default', 'types'],
      extensions: ['.ts', '.tsx', '.js', '.json'],
    },
  },
};
