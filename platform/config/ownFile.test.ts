import { afterEach, beforeEach, expect, it } from 'vitest';
import { isOwnFile } from './ownFile';

beforeEach(() => {
  window.__VORNA_APP_CONFIG__ = {
    API_BASE_URL: 'https://api.vorna.example:8443',
    FILE_HOSTS: 'files.example, CDN.example',
  };
});
afterEach(() => {
  delete window.__VORNA_APP_CONFIG__;
});

it.each([
  ['https://api.vorna.example:8443/files/a.png?name=b', true],
  ['https://API.vorna.example/files/a.png', true],
  ['http://localhost:4601/files/of-another-day.png', true],
  ['https://cdn.example/a.png', true],
  ['https://spy.example/a.png', false],
  ['https://spy.example/https://api.vorna.example/a.png', false],
  ['https://api.vorna.example@spy.example/a.png', false],
  ['https://api.vorna.example:8443@spy.example/a.png', false],
  ['https://api.vorna.example.spy.example/a.png', false],
  ['https://spy.example\\@api.vorna.example/a.png', false],
  ['https://spy.example#@api.vorna.example/a.png', false],
  ['//spy.example/a.png', false],
  ['https:spy.example/a.png', false],
  ['file:///data/private.png', false],
  ['', false],
])('pictures of others are loaded from our own services alone: %s', (address, isOwn) => {
  expect(isOwnFile(address)).toBe(isOwn);
});
