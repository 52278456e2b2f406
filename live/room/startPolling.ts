/**
 * Asks at once and then again after each pause, until it is stopped. Failures are tried again; an answer after the end
 * is dropped.
 */
export function startPolling<T>(
  ask: () => Promise<T>,
  take: (answer: T) => void,
  pauseMs: number,
): () => void {
  let isOver = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const next = async () => {
    const answer = await ask().then(
      (value) => ({ value }),
      () => undefined,
    );
    if (isOver) return;
    if (answer) take(answer.value);
    // `take` may have stopped the polling.
    if (!isOver) timer = setTimeout(() => void next(), pauseMs);
  };
  void next();
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}
