import { Platform } from 'react-native';

/** Whether this phone is an emulator, whose camera has no real picture. */
export const isSimulator =
  Platform.OS === 'android' &&
  /generic|emulator|sdk_gphone|vbox/i.test(
    `${Platform.constants.Fingerprint} ${Platform.constants.Model}`,
  );
