/*
 * Keeps the getters of the modules that the app registers by name; `emit` throws until the app has
 * registered its device event emitter.
 */
import { app, type Native } from './host';

const listeners = new Map<string, () => { emit(event: string, ...data: unknown[]): void }>();
app.RN$registerCallableModule = (name: string, module: () => Native) => listeners.set(name, module);
export const callable = (name: string): Native => listeners.get(name)?.();
export const emit = (event: string, ...data: unknown[]) =>
  callable('RCTDeviceEventEmitter').emit(event, ...data);
