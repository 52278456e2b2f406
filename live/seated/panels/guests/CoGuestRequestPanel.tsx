export type CoGuestKind = 'video' | 'mic';

export interface CoGuestRequestPanelProps {
  visible: boolean;
  liveID: string;
  onClose(): void;
  /** First "applying"; "idle" when the request could not be made. The host's answer comes as an event. */
  onStatus(status: 'idle' | 'applying', kind: CoGuestKind): void;
}

/** For a viewer: asks for a seat, with or without a camera. */
export function CoGuestRequestPanel(_props: CoGuestRequestPanelProps) {
  return null;
}
