export interface BarrageInputProps {
  liveID: string;
  /** The page closes the emoji with a tap beside them. */
  isEmojiOpen: boolean;
  onEmojiOpen(isOpen: boolean): void;
}

/** Where a line is written. One that could not be sent stays. */
export function BarrageInput(_props: BarrageInputProps) {
  return null;
}
