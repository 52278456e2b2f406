// The rooms of the house and the way the arrows point: app → rooms → foundation → platform.
const ROOMS =
  'chat|social|wallet|redpacket|live|calls|discover|tasks|ai|moderation|settings|packages';

/** @type {import('dependency-cruiser').IConfiguration} */
module.exports = {
  forbidden: [
    {
      name: 'no-cycles',
      severity: 'error',
      from: {},
      to: { circular: true, viaOnly: { dependencyTypesNot: ['type-only'] } },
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
      comment: 'The pure mechanisms in foundation/flow import nothing and serve everybody.',
      severity: 'error',
      from: { path: '^platform/' },
      to: { path: '^foundation/', pathNot: '^foundation/flow/' },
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
        pathNot: '^platform/im/(protocol|constants|models)\\.ts$',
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
      comment: 'A screen asks a door in platform/, never the package behind it.',
      severity: 'error',
      from: { path: `^(app|foundation|${ROOMS})/` },
      to: {
        path: 'node_modules/(@react-native-async-storage|expo-(secure-store|file-system|clipboard|sharing|media-library|notifications|audio|video|image-picker|document-picker|haptics|crypto|localization|web-browser)|react-native-webview)/',
      },
    },
  ],
  options: {
    doNotFollow: { path: 'node_modules' },
    exclude: { path: '^(node_modules|dist|android)/' },
    tsPreCompilationDeps: true,
    tsConfig: { fileName: 'tsconfig.json' },
    enhancedResolveOptions: {
      exportsFields: ['exports'],
      conditionNames: ['import', 'require', 'node', 'default', 'types'],
      extensions: ['.ts', '.tsx', '.js', '.json'],
    },
  },
};
