import type { EffectPanelProps } from './BeautyPanel';

export function AudioEffectPanel(_props: EffectPanelProps) {
  return null;
}
