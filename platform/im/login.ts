/*
 * Creates one login for all importers, with `openChat` opening its sessions.
 */
import { openChat } from './client/openChat';
import { createLogin } from './createLogin';

export const TUILogin = createLogin(openChat);
