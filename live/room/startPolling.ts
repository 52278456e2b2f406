/**
 * Asks at once and then again after each pause, for as long as it is not stopped. What failed is asked again;
 * an answer that comes after the end belongs to nobody.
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
    // Taking it may have ended this.
    if (!isOver) timer = setTimeout(() => void next(), pauseMs);
  };
  void next();
  return () => {
    isOver = true;
    clearTimeout(timer);
  };
}
