export async function shareText(title: string, text: string): Promise<boolean> {
  const request = { title, text };
  if (!navigator.canShare?.(request)) return false;
  await navigator.share(request).catch((error: unknown) => {
    // Closing the dialog is no failure.
    if (!(error instanceof DOMException && error.name === 'AbortError')) throw error;
  });
  return true;
}
