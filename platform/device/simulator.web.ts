/** A browser has the camera of its computer. */
export const isSimulator = false;
