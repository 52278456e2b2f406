import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import type { ScriptedWebViewProps } from './ScriptedWebView.types';

/** A frame doesn't tell its parent when its page could not be loaded, so the address is requested beside it. */
const lookAt = (url: string, signal: AbortSignal) =>
  fetch(url, { method: 'HEAD', signal, cache: 'no-store' }).then(
    ({ status }) => status,
    (error: unknown) => ({ why: String(error) }),
  );

/**
 * The page is a frame of another origin, into which no script can be injected. It has a small script that announces
 * itself, takes a private port and runs the scripts that come over it.
 */
export function ScriptedWebView({ ref, ...props }: ScriptedWebViewProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const port = useRef<MessagePort>(null);
  const { url } = props;

  useImperativeHandle(ref, () => ({ run: (script) => port.current?.postMessage({ run: script }) }));

  const receive = useEffectEvent((message: unknown) => {
    if (typeof message !== 'object' || message === null) return;
    if ('message' in message) props.onMessage(String(message.message), url);
    // The shim holds a followed link back until the app has decided, as a phone's web view does.
    if ('open' in message) {
      const target = String(message.open);
      if (props.interceptUrl(target)) props.onIntercepted(target);
      else port.current?.postMessage({ run: `location.href = ${JSON.stringify(target)}` });
    }
  });
  const greet = useEffectEvent(() => {
    port.current?.close();
    const channel = new MessageChannel();
    port.current = channel.port1;
    channel.port1.onmessage = ({ data }: MessageEvent<unknown>) => receive(data);
    // A frame of another origin follows the system's light or dark mode, not the app's setting.
    const { colorScheme } = document.documentElement.style;
    const wear = `document.documentElement.style.colorScheme = ${JSON.stringify(colorScheme)}`;
    channel.port1.postMessage({ run: wear });
    channel.port1.postMessage({ run: props.beforeContent });
    channel.port1.postMessage({ run: props.afterLoad });
    frame.current?.contentWindow?.postMessage({ type: 'vorna-port' }, new URL(url).origin, [
      channel.port2,
    ]);
  });
  const load = useEffectEvent(async (signal: AbortSignal) => {
    props.onLoadStart();
    const outcome = await lookAt(url, signal);
    if (signal.aborted) return;
    if (typeof outcome !== 'number') props.onLoadError('0', `connection refused (${outcome.why})`);
    else if (outcome >= 400) props.onHttpError(outcome);
  });

  useEffect(() => {
    const leaving = new AbortController();
    const onAnnounced = ({ source, origin, data }: MessageEvent<unknown>) => {
      const isOurFrame = source === frame.current?.contentWindow && origin === new URL(url).origin;
      const isReady = typeof data === 'object' && data !== null && 'type' in data;
      if (isOurFrame && isReady && data.type === 'vorna-frame-ready') greet();
    };
    window.addEventListener('message', onAnnounced);
    void load(leaving.signal);
    return () => {
      leaving.abort();
      window.removeEventListener('message', onAnnounced);
      port.current?.close();
    };
  }, [url]);

  return (
    <iframe
      ref={frame}
      src={url}
      title="Vorna"
      onLoad={props.onLoadEnd}
      allow="clipboard-write; publickey-credentials-get"
      style={{ flex: 1, width: '100%', border: 0 }}
    />
  );
}
