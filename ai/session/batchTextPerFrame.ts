/** Collects the text that comes between two frames, since the screen can't show it more often. */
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
    /** Passes on collected text before another event, also on hidden pages, which have no frames. */
    flush,
  };
}
