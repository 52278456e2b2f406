/*
 * Starts pushes for undelivered messages, but only where settings.firebaseAccount names an account
 * file.
 */
import type { Service } from '@/local/service';
import { createFirebase } from './firebase';
import { notifyAway } from './notifyAway';

export const push: Service = {
  register(_hosts, { im, settings }) {
    if (settings.firebaseAccount) notifyAway(im, createFirebase(settings.firebaseAccount));
  },
};
