import { registerGlobals } from '@livekit/react-native';

// Adds the browser functions that the room's client looks for when it is loaded.
registerGlobals();
