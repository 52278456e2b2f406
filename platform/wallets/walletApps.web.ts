/** A browser has no wallet apps; the page opens in a window of its own and acts as the wallet there. */
export async function openBridgePage(page: string, _links: readonly string[]): Promise<boolean> {
  const opened = window.open(page, 'vorna-wallet', 'popup,width=400,height=720');
  return opened !== null;
}

export async function openStorePage(_wallet: string): Promise<boolean> {
  return false;
}
