export interface EffectPanelProps {
  visible: boolean;
  liveID: string;
  onClose(): void;
}

export function BeautyPanel(_props: EffectPanelProps) {
  return null;
}
