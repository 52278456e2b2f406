const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

/** The sentences in which zod tells of errors, in fifty languages: nobody gets to read them. */
const UNREAD = /[\\/]zod[\\/]v4[\\/](core|mini)[\\/]/;

config.resolver.resolveRequest = (context, name, platform) =>
  platform === 'web' && name === '../locales/index.js' && UNREAD.test(context.originModulePath)
    ? { type: 'empty' }
    : context.resolveRequest(context, name, platform);

/** Our own modules run at the start: some begin to listen then. Most of what packages bring is never used. */
const blockList = new Proxy({}, { has: (_, path) => !/[\\/]node_modules[\\/]/.test(path) });
config.transformer.getTransformOptions = async (_, { platform }) => ({
  transform: { inlineRequires: platform === 'web' && { blockList } },
});

module.exports = config;
