import { openChat } from './client/openChat';
import { createCore, createLogin } from './createLogin';

const { core, notify } = createCore();

/** Tells of the chat account's sign-in. */
export const TUICore = core;
export const TUILogin = createLogin(openChat, notify);
