export interface LiveAudienceListProps {
  visible: boolean;
  liveID: string;
  /** Whose room it is; only they can remove somebody. */
  ownerID?: string;
  onClose(): void;
  onBlocked?(userID: string): void;
  onReport?(userID: string): void;
}

/** Who watches. Each of them opens their sheet. */
export function LiveAudienceList(_props: LiveAudienceListProps) {
  return null;
}
