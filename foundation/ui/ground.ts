import { createContext } from 'react';

/** Sheets have the colour of cards; a card on them takes the colour of pages to be seen. */
export const IsOnSheet = createContext(false);
