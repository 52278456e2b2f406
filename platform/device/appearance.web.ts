import { pageRoots } from './pageRoots.web';

/** Makes the browser's own surfaces (scroll bars, form fields) follow the app's choice. */
export function setAppearance(choice: 'light' | 'dark' | 'system'): void {
  for (const root of pageRoots()) {
    root.style.colorScheme = choice === 'system' ? 'light dark' : choice;
  }
}

/** The app draws all of its page. */
export function setGround(_colour: string): void {}
