import './engine';
import './expo';
import { app } from './host';
import { callable, emit } from './modules';
import { send, walk } from './screen';

/** What a test does with the phone from outside. */
export const phone = {
  start: () => callable('AppRegistry').runApplication('Vorna', { rootTag: 1 }),
  shown: () => [...walk()],
  ...{ send, emit },
};
app.phone = phone;
