export interface StageCandidate {
  /** Whose camera it is. */
  key: string;
  isLocal: boolean;
}

export interface StagePlaces<Entry extends StageCandidate> {
  /** Fills the picture; undefined while nobody is to be seen. */
  main: Entry | undefined;
  /** Small ones above it, which can change places with it. */
  strip: readonly Entry[];
  /** Somebody was put into the middle by hand. */
  isChosen: boolean;
}

/** Who fills the picture of a live: the one that was tapped, else oneself on stage, else the first of the others. */
export function stagePlaces<Entry extends StageCandidate>(
  entries: readonly Entry[],
  { preferLocalAsMain, chosen }: { preferLocalAsMain: boolean; chosen: string | null },
): StagePlaces<Entry> {
  const local = entries.find(({ isLocal }) => isLocal);
  const remote = entries.find(({ isLocal }) => !isLocal);
  const picked = entries.find(({ key }) => key === chosen);
  const main = picked ?? (preferLocalAsMain ? (local ?? remote) : (remote ?? local));
  return { main, strip: entries.filter((entry) => entry !== main), isChosen: !!picked };
}
