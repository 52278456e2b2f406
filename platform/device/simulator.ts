import { Platform } from 'react-native';

/** Whether this is a phone that a computer plays: it has no camera that others could watch. */
export const isSimulator =
  Platform.OS === 'android' &&
  /generic|emulator|sdk_gphone|vbox/i.test(
    `${Platform.constants.Fingerprint} ${Platform.constants.Model}`,
  );
