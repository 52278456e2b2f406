import type { ReactNode } from 'react';
import type { LiveSettings } from './liveSettings';

export interface BeforeLiveContentProps {
  liveID: string;
  settings: LiveSettings;
  onChange(settings: LiveSettings): void;
  /** The camera, as others will see it. */
  preview: ReactNode;
  isStarting: boolean;
  onStart(): void;
}

/** What a live is called, how it looks in the list and who may come; below the page's header. */
export function BeforeLiveContent(_props: BeforeLiveContentProps) {
  return null;
}
