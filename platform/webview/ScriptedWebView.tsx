/*
 * Shows a page in the phone's web view, carries scripts into it, and passes its messages, links
 * and failures out through the props. A navigation is put to `interceptUrl` first: what the app
 * takes goes to `onIntercepted` and isn't loaded. Failures are only reported, so the owner decides
 * what follows.
 */
import { useImperativeHandle, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { WebView } from 'react-native-webview';
import type { ScriptedWebViewProps } from './ScriptedWebView.types';

/** A page of our own host that talks with the app. */
export function ScriptedWebView({ ref, ...props }: ScriptedWebViewProps) {
  const view = useRef<WebView>(null);
  // For a page that asks for a new window: it replaces the current one here, since no second view
  // exists. `JSON.stringify` keeps quotes in the address from ending the script's string.
  const goTo = (url: string) =>
    view.current?.injectJavaScript(`location.href = ${JSON.stringify(url)}; true;`);
  useImperativeHandle(ref, () => ({
    // The closing `true` gives the injection a plain result, as the web view expects; without a
    // mounted view, the call does nothing.
    run: (script) => view.current?.injectJavaScript(`${script}; true;`),
  }));
  return (
    <WebView
      ref={view}
      style={styles.page}
      source={{ uri: props.url }}
      userAgent={props.userAgent}
      injectedJavaScriptBeforeContentLoaded={`${props.beforeContent}; true;`}
      injectedJavaScript={`${props.afterLoad}; true;`}
      originWhitelist={['*']}
      javaScriptEnabled
      domStorageEnabled
      thirdPartyCookiesEnabled
      sharedCookiesEnabled
      javaScriptCanOpenWindowsAutomatically
      setSupportMultipleWindows
      mixedContentMode="compatibility"
      textZoom={100}
      scalesPageToFit={false}
      setBuiltInZoomControls={false}
      automaticallyAdjustContentInsets={false}
      renderError={() => <View style={styles.page} />}
      onShouldStartLoadWithRequest={({ url }) => {
        if (!props.interceptUrl(url)) return true;
        props.onIntercepted(url);
        // False cancels the load, so the page that is shown stays.
        return false;
      }}
      onOpenWindow={({ nativeEvent: { targetUrl } }) =>
        props.interceptUrl(targetUrl) ? props.onIntercepted(targetUrl) : goTo(targetUrl)
      }
      onLoadStart={props.onLoadStart}
      onLoadEnd={props.onLoadEnd}
      onMessage={({ nativeEvent: { data, url } }) => props.onMessage(data, url)}
      onHttpError={({ nativeEvent: { statusCode } }) => props.onHttpError(statusCode)}
      onError={({ nativeEvent: { code, description } }) =>
        props.onLoadError(String(code), description)
      }
      onRenderProcessGone={props.onProcessGone}
      onContentProcessDidTerminate={props.onProcessGone}
    />
  );
}

/**
 * Also fills the error view, which thus stays blank in place of the library's own error text.
 */
const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: 'transparent' } });
