/**
 * How asking ended; "not-required" means there was nothing to ask.
 */
export type PushPermission = 'granted' | 'denied' | 'not-required';
