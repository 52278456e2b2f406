import { beforeEach, describe, expect, it } from 'vitest';
import { currentAuthRef } from '@/foundation/session/currentAuthRef';
import type { AuthData } from '@/foundation/session/session.types';
import type { IMChat } from '@/platform/im/client/chat.types';
import { TYPES } from '@/platform/im/constants';
import {
  DEFAULT_VORNA_PRIVACY,
  parseVornaPrivacyJson,
  peerAllowsFriendRequest,
  type VornaPrivacy,
} from './privacy';
import { applyVornaPrivacyToIM, mergePrivacyFromProfileUser } from './privacyProfile';
import { loadVornaPrivacyFromStorage, saveVornaPrivacyToStorage } from './privacyStorage';

const privacy = (change: Partial<VornaPrivacy> = {}) => ({ ...DEFAULT_VORNA_PRIVACY, ...change });
const text = (change: object) => JSON.stringify({ v: 1, ...DEFAULT_VORNA_PRIVACY, ...change });
const signIn = (userId: string) => {
  currentAuthRef.current = { im: { userId } } as AuthData;
};

beforeEach(() => localStorage.clear());

describe('privacy', () => {
  it.each([
    ['a whole record', text({ whoCanMessage: 'off' }), privacy({ whoCanMessage: 'off' })],
    ['no verification', text({ friendVerification: undefined }), privacy()],
    ['an unknown choice', text({ whoCanInviteToGroup: 'nobody' }), null],
    ['another version', text({ v: '1' }), null],
    ['no record', 'null', null],
    ['a torn text', '{"v":1', null],
  ])('reads %s', (_name, stored, expected) => {
    expect(parseVornaPrivacyJson(stored)).toEqual(expected);
  });

  it('belongs to the account that chose it', async () => {
    signIn('anna');
    await saveVornaPrivacyToStorage(privacy({ whoCanMessage: 'off' }));
    signIn('ben');
    expect(await loadVornaPrivacyFromStorage()).toEqual(DEFAULT_VORNA_PRIVACY);
    signIn('anna');
    expect(await loadVornaPrivacyFromStorage()).toEqual(privacy({ whoCanMessage: 'off' }));
  });

  it('says when only the friend rules were published', async () => {
    const sent: object[] = [];
    const chat = {
      updateMyProfile: async (change: object) => {
        sent.push(change);
        if ('profileCustomField' in change) throw new Error('no such field');
      },
    } as unknown as IMChat;
    expect(await applyVornaPrivacyToIM(chat, privacy({ whoCanAddFriend: 'off' }))).toBe(
      'friendRulesOnly',
    );
    expect(sent[1]).toEqual({ allowType: TYPES.ALLOW_TYPE_DENY_ANY });
  });

  it.each([
    [TYPES.ALLOW_TYPE_DENY_ANY, 'off', 'allow_any'],
    [TYPES.ALLOW_TYPE_ALLOW_ANY, 'everyone', 'allow_any'],
    [TYPES.ALLOW_TYPE_NEED_CONFIRM, 'everyone', 'need_confirm'],
  ] as const)('a profile with %s stands for %s, %s', (allowType, who, verification) => {
    const base = privacy({ whoCanAddFriend: 'card_group' });
    const merged = mergePrivacyFromProfileUser(base, { allowType, profileCustomField: [] });
    expect(merged).toEqual(privacy({ whoCanAddFriend: who, friendVerification: verification }));
  });

  it('remembers that requests need an answer while nobody may ask', () => {
    const value = text({ friendVerification: undefined });
    const merged = mergePrivacyFromProfileUser(privacy({ friendVerification: 'need_confirm' }), {
      allowType: TYPES.ALLOW_TYPE_DENY_ANY,
      profileCustomField: [{ key: 'Tag_Profile_Custom_Privacy', value }],
    });
    expect(merged.friendVerification).toBe('need_confirm');
  });

  it.each([
    ['everyone', TYPES.ALLOW_TYPE_DENY_ANY, 'scan', false],
    ['everyone', undefined, 'other', true],
    ['off', TYPES.ALLOW_TYPE_ALLOW_ANY, 'scan', false],
    ['card_group', TYPES.ALLOW_TYPE_ALLOW_ANY, 'group', true],
    ['card_group', TYPES.ALLOW_TYPE_ALLOW_ANY, 'other', false],
  ] as const)('"%s" with %s takes a request from "%s": %s', (who, allowType, entry, isAllowed) => {
    const peer = privacy({ whoCanAddFriend: who });
    expect(peerAllowsFriendRequest(peer, allowType, entry)).toBe(isAllowed);
  });
});
