import type { LiveOperationCallbacks } from './operation';

/** For those who wait for an operation: fails where it does. */
export const runLiveOperation = <Params extends object>(
  run: (given: Params & LiveOperationCallbacks) => Promise<void>,
  params: Params,
): Promise<void> =>
  new Promise((resolve, onError) => {
    void run({ ...params, onSuccess: () => resolve(), onError });
  });
