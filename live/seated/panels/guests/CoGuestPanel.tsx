export type CoGuestTab = 'requests' | 'connected';

export interface CoGuestPanelProps {
  visible: boolean;
  liveID: string;
  /** The first one shown. */
  tab?: CoGuestTab;
  onClose(): void;
}

/** For the host: who asks for a seat, and who has one. */
export function CoGuestPanel(_props: CoGuestPanelProps) {
  return null;
}
