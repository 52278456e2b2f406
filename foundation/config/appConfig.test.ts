import { afterEach, describe, expect, it } from 'vitest';
import {
  DEVELOPMENT_WEB_HOST,
  getAppVersionMeta,
  getChatApiModelId,
  getLegalPageBaseUrl,
  getPushSettings,
  getUserCenterAppName,
  getWebLoginBaseUrl,
  isLiveKitCallEnabled,
} from './appConfig';

afterEach(() => delete window.__VORNA_APP_CONFIG__);
const given = (record: Record<string, unknown>) => void (window.__VORNA_APP_CONFIG__ = record);

describe('the build record', () => {
  it.each([
    [{ WEB_LOGIN_BASE_URL: 'https://a.app//', API_BASE_URL: 'https://b.app' }, 'https://a.app/'],
    [{ API_BASE_URL: 'https://b.app/' }, 'https://b.app'],
    [{ WEB_LOGIN_BASE_URL: '', API_BASE_URL: 'https://b.app' }, DEVELOPMENT_WEB_HOST],
    [{ WEB_LOGIN_BASE_URL: 'javascript:alert(1)' }, DEVELOPMENT_WEB_HOST],
  ])('legal pages of %j are at %s', (record, base) => {
    given(record);
    expect(getLegalPageBaseUrl()).toBe(base);
  });

  it('signs in at the API host when no web host is named', () => {
    given({ WEB_LOGIN_BASE_URL: '', API_BASE_URL: 'https://b.app' });
    expect(getWebLoginBaseUrl()).toBe('https://b.app');
  });

  it.each([
    [{ LIVEKIT_CALL_ENABLED: ' TRUE ' }, true],
    [{ LIVEKIT_CALL_ENABLED: '0', APP_CHANNEL: 'dev' }, false],
    [{ LIVEKIT_CALL_ENABLED: 'maybe', APP_CHANNEL: ' Dev' }, true],
    [{ APP_CHANNEL: 'prod' }, false],
  ])('calls of %j: %s', (record, isOn) => {
    given(record);
    expect(isLiveKitCallEnabled()).toBe(isOn);
  });

  it.each([
    [
      { TENCENT_PUSH_SDK_APP_ID: '14', TENCENT_PUSH_APP_KEY: ' key ' },
      { appId: 14, appKey: 'key' },
    ],
    [{ TENCENT_PUSH_SDK_APP_ID: 14, TENCENT_PUSH_APP_KEY: '$(KEY)' }, undefined],
    [{ TENCENT_PUSH_APP_KEY: 'key' }, undefined],
  ])('push settings of %j', (record, settings) => {
    given(record);
    expect(getPushSettings()).toEqual(settings);
  });

  it.each([
    ['12-turbo', 12],
    [7, 7],
    ['0', 30],
    [2.5, 30],
    [undefined, 30],
  ])('the assistant’s model %s is %s', (CHAT_API_MODEL_ID, id) => {
    given({ CHAT_API_MODEL_ID });
    expect(getChatApiModelId()).toBe(id);
  });

  it('reads odd values by their rules', () => {
    given({ APP_VERSION_CODE: '12', USER_CENTER_APP_NAME: '  ' });
    expect(getAppVersionMeta()).toEqual({
      displayName: 'Vorna',
      versionName: '0.0.13',
      versionCode: 0,
    });
    expect(getUserCenterAppName()).toBe('core-web');
  });
});
