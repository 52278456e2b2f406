import { registerGlobals } from '@livekit/react-native';

// What a browser has by itself; the room's client looks for it when it is loaded.
registerGlobals();
