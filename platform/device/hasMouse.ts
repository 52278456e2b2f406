/** A phone is touched: a field that took the keyboard unasked would cover half the page. */
export const hasMouse = (): boolean => false;
