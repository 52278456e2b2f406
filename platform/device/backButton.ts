/** Phones tell the navigation themselves. */
export const onBackButton =
  (_goBack: () => boolean): (() => void) =>
  () => {};
