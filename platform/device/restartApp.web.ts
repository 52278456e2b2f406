/** Reloads the app if its server answers: the browser's own error page would help nobody. */
export async function restartApp(): Promise<void> {
  const page = { headers: { Accept: 'text/html' }, cache: 'no-store' } as const;
  const answer = await fetch(window.location.href, page).catch(() => undefined);
  if (answer?.ok) window.location.reload();
}
