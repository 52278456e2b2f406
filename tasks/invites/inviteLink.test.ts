import { afterEach, expect, it } from 'vitest';
import { buildTaskCenterInviteLink } from './inviteLink';

afterEach(() => delete window.__VORNA_APP_CONFIG__);

it('leads friends to the web pages, wherever the API is', () => {
  window.__VORNA_APP_CONFIG__ = {
    API_BASE_URL: 'https://api.vorna.test',
    WEB_LOGIN_BASE_URL: 'https://vorna.test/',
  };
  expect(buildTaskCenterInviteLink('A B/1')).toBe('https://vorna.test/invite?code=A%20B%2F1');
});
