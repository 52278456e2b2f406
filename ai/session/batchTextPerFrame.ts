/** Hands on what comes between two frames as one: nobody sees more often than that. */
export function batchTextPerFrame(give: (text: string) => void) {
  let held = '';
  let frame: number | undefined;
  const flush = () => {
    if (frame !== undefined) cancelAnimationFrame(frame);
    frame = undefined;
    const text = held;
    held = '';
    if (text) give(text);
  };
  return {
    add(text: string) {
      held += text;
      frame ??= requestAnimationFrame(flush);
    },
    /** At once, before something else is told: hidden pages have no frames. */
    flush,
  };
}
