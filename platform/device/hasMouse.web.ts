/** Without a touch screen there is a keyboard under the hands, and none that covers the page. */
export const hasMouse = (): boolean => matchMedia('(hover: hover) and (pointer: fine)').matches;
