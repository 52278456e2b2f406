/** The version of the app that this machine hands out; there is none newer. */
export const release = { version: '0.0.13', versionCode: 13 };
