import type { LiveOperationCallbacks } from './operation';

/** Runs an operation as a promise, which fails when the operation does. */
export const runLiveOperation = <Params extends object>(
  run: (given: Params & LiveOperationCallbacks) => Promise<void>,
  params: Params,
): Promise<void> =>
  new Promise((resolve, onError) => {
    void run({ ...params, onSuccess: () => resolve(), onError });
  });
