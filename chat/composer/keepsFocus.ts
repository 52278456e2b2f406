/** For buttons beside the field: in a browser a press would take the focus, and the keyboard with it. */
export const KEEPS_FOCUS: object = {
  onMouseDown: (event: Event) => event.preventDefault(),
};
