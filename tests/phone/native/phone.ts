import './engine';
import { chooseOnCall, isCallNotified, isMessageNotified, renewAddress, tapMessage } from './expo';
import { callable, emit } from './events';
import { app } from './host';
import { networkChanged } from './modules';
import { send, walk } from './screen';

const TABS: Record<string, string> = {
  ...{ chatTab: 'ChatTab', contacts: 'ContactsTab', profile: 'ProfileTab' },
};

/** What a test does with the phone from outside. */
export const phone = {
  start: () => callable('AppRegistry').runApplication('Vorna', { rootTag: 1 }),
  shown: () => [...walk()],
  ...{ send, emit, networkChanged, renewAddress },
  ...{ chooseOnCall, isCallNotified, isMessageNotified, tapMessage },
  pages: () => Object.keys(app.routes).filter((name) => !('params' in app.routes[name])),
  page: () => app.navigationRef.getCurrentRoute()?.name,
  open(name: string) {
    const [first] = app.routes[name].in;
    const page = { screen: name, initial: false };
    if (first === 'root') app.navigationRef.navigate(name);
    else if (first === 'chat') app.navigationRef.navigate('ChatOverlay', page);
    else app.navigationRef.navigate('Main', { screen: TABS[first], params: page });
  },
};
app.phone = phone;
