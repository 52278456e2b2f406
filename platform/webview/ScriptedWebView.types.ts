import type { Ref } from 'react';

export interface ScriptedWebViewHandle {
  /** Runs a script in the page that is shown now. */
  run(script: string): void;
}

export interface ScriptedWebViewProps {
  ref?: Ref<ScriptedWebViewHandle>;
  url: string;
  /** Runs in every page before its own content. */
  beforeContent: string;
  /** Runs after each load. */
  afterLoad: string;
  userAgent?: string;
  /** True for a navigation that the app takes over: the page then stays where it is. */
  interceptUrl(url: string): boolean;
  onIntercepted(url: string): void;
  onLoadStart(): void;
  onLoadEnd?(): void;
  /** `pageUrl` is the address of the page that posted the message. */
  onMessage(text: string, pageUrl: string): void;
  onHttpError(status: number): void;
  onLoadError(code: string, description: string): void;
  onProcessGone(): void;
}
