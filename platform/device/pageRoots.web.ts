/** The root elements of the app's page and, in a wide window, of the page around its phone frame. */
export function pageRoots(): HTMLElement[] {
  const around = window.frameElement?.ownerDocument.documentElement;
  return around ? [document.documentElement, around] : [document.documentElement];
}
