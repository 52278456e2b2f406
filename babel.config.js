/** As Expo has it. In a browser, animations run where they stand: their code isn't carried along as text for a second engine. */
const forBrowsers = {
  presets: [['babel-preset-expo', { worklets: false, reanimated: false }]],
  plugins: [['react-native-worklets/plugin', { omitNativeOnlyData: true }]],
};

module.exports = (api) =>
  api.caller((caller) => caller?.platform) === 'web'
    ? forBrowsers
    : { presets: ['babel-preset-expo'] };
