/** Makes the browser's own surfaces (scroll bars, form fields) follow the app's choice. */
export function setAppearance(choice: 'light' | 'dark' | 'system'): void {
  document.documentElement.style.colorScheme = choice === 'system' ? 'light dark' : choice;
}
