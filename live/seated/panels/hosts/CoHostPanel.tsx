export interface CoHostPanelProps {
  visible: boolean;
  liveID: string;
  onClose(): void;
}

/**
 * For the host: brings another host's room into this one. It stays in the page while it is hidden, since
 * nobody gets a seat as long as another host is asked.
 */
export function CoHostPanel(_props: CoHostPanelProps) {
  return null;
}
