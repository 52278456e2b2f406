/*
 * Puts a person's chat profile together from two sources: name, picture and description come from
 * the account, while allowType, custom fields and the receive option come from a row in im_people,
 * or from DEFAULTS where there is none. Creating the profiles also defines how the personal list
 * "profile" is described and marks that list as changed when an account changes. The checks for
 * rate, muting and pictures are handed out with the readers, and updateProfile runs them itself
 * before it writes to both sources.
 */
import { isMuted, type Account, type Accounts } from '@/local/accounts/accounts';
import { isAllowedName } from '@/local/accounts/personNames';
import { createRateLimit } from '@/local/api/rateLimit';
import { requirePicture } from '@/local/files/shownPictures';
import { TYPES, type AllowType, type ReceiveOption } from '@/platform/im/constants';
import type { ProfileCustomField, UserProfile } from '@/platform/im/models/people';
import type { ServiceCalls } from '@/platform/im/protocol';
import type { ServiceContext } from '@/local/im/serviceContext';
import { refuse } from '@/local/im/imError';
import type { PersonalLists } from './personalLists';
import { readPrivacy } from './privacy';

export const SYSTEM_USER = 'administrator';
/** The custom fields of a profile together, in characters: every friend's phone reads them. */
const LARGEST_CUSTOM_FIELDS = 4000;

interface SettingsRow {
  allowType: AllowType;
  /**
   * JSON text of an array of key and value pairs.
   */
  customFields: string;
  receiveOption: ReceiveOption;
}
/**
 * Holds for people without a row. A row that setReceiveOption creates takes its other values from
 * the column defaults of im_people instead, so both sets have to agree, or an unrelated change
 * would alter a person's allowType.
 */
const DEFAULTS: SettingsRow = {
  allowType: TYPES.ALLOW_TYPE_ALLOW_ANY,
  customFields: '[]',
  receiveOption: TYPES.V2TIM_RECEIVE_MESSAGE,
};

const systemProfile: UserProfile = {
  userID: SYSTEM_USER,
  nick: 'Vorna',
  avatar: '',
  selfSignature: '',
  allowType: TYPES.ALLOW_TYPE_DENY_ANY,
  profileCustomField: [],
};

/** The profiles and settings of people in chats. Names and pictures come from their accounts. */
export function createProfiles(
  { store, journal }: ServiceContext,
  accounts: Accounts,
  lists: PersonalLists,
) {
  const settingsOf = (user: string): SettingsRow =>
    store.get<SettingsRow>(
      'SELECT allowType, customFields, receiveOption FROM im_people WHERE user = ?',
      user,
    ) ?? DEFAULTS;
  const fieldsOf = (user: string) =>
    JSON.parse(settingsOf(user).customFields) as ProfileCustomField[];

  const profileOf = (user: string): UserProfile | undefined => {
    // Comes before the account lookup, so this profile is the same whatever the accounts and
    // im_people hold.
    if (user === SYSTEM_USER) return systemProfile;
    const account = accounts.byImUserId(user);
    if (!account) return undefined;
    const { allowType, customFields } = settingsOf(user);
    return {
      userID: user,
      nick: account.name,
      avatar: account.profileImage ?? '',
      selfSignature: account.description ?? '',
      allowType,
      profileCustomField: JSON.parse(customFields) as ProfileCustomField[],
    };
  };
  const requireProfile = (user: string) =>
    profileOf(user) ?? refuse('personNotFound', 'There is no such person');

  // Somebody without an account counts as having a voice, which lets the system user through.
  const hasVoice = (user: string) => {
    const account = accounts.byImUserId(user);
    return !account || !isMuted(account);
  };

  const mayChange = createRateLimit(30, 60_000);
  /** Limits changes of a profile, since every friend's phone gets each one. */
  const limitProfileChanges = (user: string) => {
    if (!mayChange(user)) refuse('tooOften', 'Too many changes. Wait a minute.');
  };

  // The profile is read when the list is described, so a phone gets its present state, not the one
  // at the time of the change.
  lists.define('profile', (user) => ({ type: 'profile', profile: requireProfile(user) }));
  accounts.onChanged((account: Account) =>
    journal.change(() => lists.changed(account.imUserId, 'profile')),
  );

  return {
    profileOf,
    requireProfile,
    exists: (user: string) => user === SYSTEM_USER || accounts.byImUserId(user) !== undefined,
    privacyOf: (user: string) => readPrivacy(fieldsOf(user)),
    receiveOptionOf: (user: string) => settingsOf(user).receiveOption,
    // Not the opposite of receivesNothing: an option other than the two compared here gives false
    // for both.
    wantsNotifications: (user: string) =>
      settingsOf(user).receiveOption === TYPES.V2TIM_RECEIVE_MESSAGE,
    receivesNothing: (user: string) =>
      settingsOf(user).receiveOption === TYPES.V2TIM_NOT_RECEIVE_MESSAGE,

    /** The name and picture that show beside messages. */
    nameAndAvatarOf(user: string) {
      const account = accounts.byImUserId(user);
      // An unknown sender gets empty strings instead of a refusal, so one missing account does not
      // stop a caller that shows messages.
      if (!account) return { nick: user === SYSTEM_USER ? systemProfile.nick : '', avatar: '' };
      return { nick: account.name, avatar: account.profileImage ?? '' };
    },

    limitProfileChanges,
    hasVoice,
    /** Refuses muted people, for all that others read; also for a new name, which shows beside old messages. */
    requireUnmuted(user: string) {
      if (!hasVoice(user)) refuse('silenced', 'You are muted for now');
    },

    /** Checks the picture of a person or group, which shows in everybody's lists. */
    requirePortrait(url: string | undefined) {
      // An absent or empty address passes unchecked.
      if (url) requirePicture(store, url);
    },

    // Needs to be called as a method of the returned object, since it reaches the other checks
    // through "this".
    updateProfile(user: string, change: ServiceCalls['updateMyProfile']['request']): UserProfile {
      limitProfileChanges(user);
      return journal.change(() => {
        const { allowType, profileCustomField = [], nick, avatar, selfSignature } = change;
        const account = accounts.byImUserId(user) ?? refuse('personNotFound', 'Who are you?');
        // Only a name that really differs is checked, so a muted person can send the present name
        // along with other changes.
        if (nick !== undefined && nick !== account.name) {
          if (!isAllowedName(nick)) refuse('badRequest', 'Choose another name');
          this.requireUnmuted(user);
        }
        this.requirePortrait(avatar);
        // New values replace stored ones by key, and keys that the change leaves out stay: stored
        // A=1, B=2 with a change of B=3 gives A=1, B=3. A key given twice keeps its last value.
        const fields = new Map(
          [...fieldsOf(user), ...profileCustomField].map(({ key, value }) => [key, value]),
        );
        const customFields = JSON.stringify([...fields].map(([key, value]) => ({ key, value })));
        // Measures the merged JSON with its keys and punctuation, not just what this change
        // brings; exactly 4000 still passes.
        if (customFields.length > LARGEST_CUSTOM_FIELDS) {
          refuse('badRequest', 'This is too much for a profile');
        }
        // Names only these two columns on conflict, so the receive option and the list revisions
        // of an existing row survive.
        store.run(
          `INSERT INTO im_people (user, allowType, customFields) VALUES (?, ?, ?)
           ON CONFLICT DO UPDATE SET allowType = excluded.allowType, customFields = excluded.customFields`,
          user,
          allowType ?? settingsOf(user).allowType,
          customFields,
        );
        accounts.update(account.id, {
          name: nick,
          profileImage: avatar,
          description: selfSignature,
        });
        // Reads again after both writes, so the answer holds the merged fields and the stored
        // account data.
        return requireProfile(user);
      });
    },

    setReceiveOption(user: string, option: ReceiveOption) {
      store.run(
        `INSERT INTO im_people (user, receiveOption) VALUES (?, ?)
         ON CONFLICT DO UPDATE SET receiveOption = excluded.receiveOption`,
        user,
        option,
      );
    },
  };
}
export type Profiles = ReturnType<typeof createProfiles>;
