// Lets a page of this host talk with the app when it is shown in a frame of the app's page.
// On a phone the app's web view offers `ReactNativeWebView` itself and this does nothing.
(() => {
  if (window.parent === window || window.ReactNativeWebView) return;
  const appOrigin = document.querySelector('meta[name="vorna-app-origin"]').content;
  const waiting = [];
  let port;
  const send = (message) => (port ? port.postMessage(message) : waiting.push(message));
  window.ReactNativeWebView = { postMessage: (text) => send({ message: String(text) }) };

  window.addEventListener('message', (event) => {
    const isPort = event.origin === appOrigin && event.source === window.parent;
    if (!isPort || event.data?.type !== 'vorna-port') return;
    port = event.ports[0];
    port.onmessage = ({ data }) => {
      // The app's own scripts, over a port that only the app's page can hand over.
      if (typeof data?.run === 'string') new Function(data.run)();
    };
    for (const message of waiting.splice(0)) port.postMessage(message);
  });
  document.addEventListener('click', (event) => {
    const link = event.target.closest?.('a[href]');
    if (!link) return;
    // The app decides which links stay in the page, as it does on a phone.
    event.preventDefault();
    send({ open: link.href });
  });
  window.parent.postMessage({ type: 'vorna-frame-ready' }, appOrigin);
})();
