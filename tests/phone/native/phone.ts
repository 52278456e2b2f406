/*
 * Gathers what a test may do to the running app into one object on `app.phone`, which the code
 * outside takes from the realm after the scripts have run.
 */
import './engine';
import { chooseOnCall, isCallNotified, isMessageNotified, renewAddress, tapMessage } from './expo';
import { callable, emit } from './events';
import { app } from './host';
import { networkChanged } from './modules';
import { send, walk } from './screen';

const TABS: Record<string, string> = {
  ...{ chatTab: 'ChatTab', contacts: 'ContactsTab', profile: 'ProfileTab' },
};

/** The functions by which a test drives the phone. */
export const phone = {
  start: () => callable('AppRegistry').runApplication('Vorna', { rootTag: 1 }),
  shown: () => [...walk()],
  ...{ send, emit, networkChanged, renewAddress },
  ...{ chooseOnCall, isCallNotified, isMessageNotified, tapMessage },
  pages: () => Object.keys(app.routes),
  page: () => (app.navigationRef.isReady() ? app.navigationRef.getCurrentRoute()?.name : undefined),
  /** `given` is JSON. */
  open(name: string, given: string) {
    // The first place listed for a page decides the way to it: one in `contacts` opens through
    // `Main` and `ContactsTab`.
    const [first] = app.routes[name].in;
    const params = JSON.parse(given);
    // `initial: false` keeps the navigator's own first screen beneath this page, so that going
    // back leads there.
    const page = { screen: name, initial: false, params };
    if (first === 'root') app.navigationRef.navigate(name, params);
    else if (first === 'chat') app.navigationRef.navigate('ChatOverlay', page);
    else app.navigationRef.navigate('Main', { screen: TABS[first], params: page });
  },
};
app.phone = phone;
