/** A phone has the whole app: nothing of it can be missing. */
export const restartApp = async (): Promise<void> => undefined;
