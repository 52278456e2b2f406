import type { LiveOperationCallbacks } from './operation';

/** For those who wait for an operation: fails where it does. */
export const outcomeOf = <Params extends object>(
  run: (given: Params & LiveOperationCallbacks) => Promise<void>,
  params: Params,
): Promise<void> =>
  new Promise((onSuccess, onError) => {
    void run({ ...params, onSuccess, onError });
  });
