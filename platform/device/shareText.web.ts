export async function shareText(title: string, text: string): Promise<boolean> {
  const request = { title, text };
  if (!navigator.canShare?.(request)) return false;
  await navigator.share(request).catch((error: unknown) => {
    // Leaving the dialog is an answer, not a failure.
    if (!(error instanceof DOMException && error.name === 'AbortError')) throw error;
  });
  return true;
}
