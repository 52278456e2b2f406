/** A listener that fails is reported, and keeps none of the others from its call. */
export const shielded =
  <Args extends unknown[]>(listener: (...args: Args) => void) =>
  (...args: Args): void => {
    try {
      listener(...args);
    } catch (error) {
      console.warn('[LiveRooms] listener', error);
    }
  };
