import { ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Avatar } from '@/foundation/ui/people/Avatar';
import { GROUP_AVATAR_PUBLIC, GROUP_AVATAR_WORK } from '@/foundation/ui/people/defaultPictures';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Tappable } from '@/foundation/ui/Tappable';
import { wholeCharacters } from '@/foundation/ui/people/wholeCharacters';
import { TYPES } from '@/platform/im/constants';
import { UserSelectedView } from '@/social/newChat/UserSelectedView';
import { isValidCustomGroupId } from './customGroupId';
import type { Person } from '@/foundation/ui/people/UserRow';

export interface CreateGroupOptions {
  name: string;
  groupID: string;
  type: typeof TYPES.GRP_WORK | typeof TYPES.GRP_PUBLIC;
}

const GROUP_TYPE_INFO = {
  [TYPES.GRP_WORK]: {
    name: 'Conversation.WORK',
    detail: 'Conversation.WORK_DETAIL',
    avatar: GROUP_AVATAR_WORK,
  },
  [TYPES.GRP_PUBLIC]: {
    name: 'Conversation.PUBLIC',
    detail: 'Conversation.PUBLIC_DETAIL',
    avatar: GROUP_AVATAR_PUBLIC,
  },
} as const;
export const getDefaultAvatar = (type: CreateGroupOptions['type']) => GROUP_TYPE_INFO[type].avatar;

const MAX_SUGGESTION_LENGTH = 30;

/** A new group is called after its people until it gets a name. */
export function suggestedGroupName(people: readonly Person[]): string {
  const names = people.map(({ name }) => name).join(', ');
  const characters = wholeCharacters(names);
  return characters.length > MAX_SUGGESTION_LENGTH
    ? `${characters.slice(0, MAX_SUGGESTION_LENGTH).join('')}...`
    : names;
}

interface CreateGroupOptionProps {
  form: CreateGroupOptions;
  members: readonly Person[];
  onChange(change: Partial<CreateGroupOptions>): void;
  onRemove(member: Person): void;
  onChooseType(): void;
}

export function CreateGroupOption({
  form,
  members,
  onChange,
  onRemove,
  onChooseType,
}: CreateGroupOptionProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.form}>
      <View style={styles.top}>
        <Avatar uri={getDefaultAvatar(form.type)} size={64} radius={20} />
        <TextInput
          aria-label={t('Conversation.INPUT_GROUP_NAME')}
          placeholder={t('Conversation.INPUT_GROUP_NAME')}
          placeholderTextColor={v9.textSub}
          maxLength={100}
          value={form.name}
          onChangeText={(name) => onChange({ name })}
          style={[common.inputField, styles.field]}
        />
      </View>
      <View style={styles.block}>
        <TextInput
          aria-label={t('Conversation.INPUT_GROUPID')}
          placeholder={t('Conversation.INPUT_GROUPID')}
          placeholderTextColor={v9.textSub}
          autoCapitalize="none"
          autoCorrect={false}
          value={form.groupID}
          onChangeText={(groupID) => onChange({ groupID })}
          style={common.inputField}
        />
        <Text
          style={[common.subText, !isValidCustomGroupId(form.groupID) && { color: v9.dangerText }]}
        >
          {t('groupCreate.groupIdCharsetHint')}
        </Text>
      </View>
      <View style={styles.block}>
        <ListGroup>
          <ListRow
            title={t('Conversation.GROUP_TYPE')}
            subtitle={t(GROUP_TYPE_INFO[form.type].name)}
            chevron
            onPress={onChooseType}
          />
        </ListGroup>
        <Text style={common.subText}>{t(GROUP_TYPE_INFO[form.type].detail)}</Text>
      </View>
      <Text style={common.fieldLabel}>{t('Conversation.SELECTED_MEMBER')}</Text>
      <UserSelectedView people={members} onRemove={onRemove} />
    </ScrollView>
  );
}

interface GroupTypeIntroductionProps {
  groupType: CreateGroupOptions['type'];
  setGroupType(type: CreateGroupOptions['type']): void;
}

export function GroupTypeIntroduction({ groupType, setGroupType }: GroupTypeIntroductionProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  return (
    <View role="radiogroup" style={styles.form}>
      {([TYPES.GRP_WORK, TYPES.GRP_PUBLIC] as const).map((type) => {
        const isChosen = type === groupType;
        return (
          <Tappable
            key={type}
            role="radio"
            aria-checked={isChosen}
            onPress={() => setGroupType(type)}
            style={[
              common.card,
              styles.kind,
              { borderColor: isChosen ? v9.brand : 'transparent', backgroundColor: v9.bgPage },
            ]}
          >
            <View style={styles.kindTitle}>
              <Text style={common.rowTitleMedium}>{t(GROUP_TYPE_INFO[type].name)}</Text>
              {isChosen && <Icon name="checkmark-circle" size={20} color={v9.brandDeep} />}
            </View>
            <Text style={common.subText}>{t(GROUP_TYPE_INFO[type].detail)}</Text>
          </Tappable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: 14, paddingBottom: 16 },
  top: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  field: { flex: 1, minWidth: 0, fontSize: typography.large.fontSize },
  block: { gap: 6 },
  kind: { gap: 6, borderWidth: 1.5 },
  kindTitle: { flexDirection: 'row', justifyContent: 'space-between', gap: 8 },
});
