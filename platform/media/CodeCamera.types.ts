export interface CodeCameraProps {
  /** Codes are reported only while it is. */
  isActive: boolean;
  onCode(text: string): void;
  /** There is no camera, or it can't be used. */
  onUnavailable(): void;
}
