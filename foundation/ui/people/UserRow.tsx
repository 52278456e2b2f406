import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { SystemImAvatar } from './Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { Tick } from '@/foundation/ui/Tick';

export interface Person {
  userID: string;
  name: string;
  avatar?: string;
  /** A line about them, below the name. */
  about?: string;
}

export interface UserRowProps {
  user: Person;
  /** Two lines for names that buttons beside them would cut to a few letters. */
  nameLines?: 1 | 2;
  /** Two lines for descriptions that have to be read to their end. */
  aboutLines?: 1 | 2;
  /** With it the row has a check mark. */
  isChecked?: boolean;
  /** The person can't be chosen, such as a member who is in the group already. */
  disabled?: boolean;
  /** Stands at the right end, such as a role. */
  right?: ReactNode;
  onPress(): void;
}

/** A person in a list to choose from. */
export function UserRow(props: UserRowProps) {
  const { user, nameLines = 1, aboutLines = 1, isChecked, disabled, right, onPress } = props;
  const common = commonStylesFor(useAppTheme().theme);
  const { userID, name, avatar, about } = user;
  const isChoice = isChecked !== undefined;
  return (
    <Tappable
      role={isChoice ? 'checkbox' : 'button'}
      aria-checked={isChecked}
      disabled={disabled}
      feedback="highlight"
      onPress={onPress}
      style={[common.pictureRow, disabled && common.btnDisabled]}
    >
      <SystemImAvatar userId={userID} uri={avatar} name={name} size={42} />
      <View style={common.pictureRowTexts}>
        <Text numberOfLines={nameLines} style={common.rowTitleMedium}>
          {name}
        </Text>
        {about ? (
          <Text numberOfLines={aboutLines} style={common.subText}>
            {about}
          </Text>
        ) : null}
      </View>
      {right}
      {isChoice && <Tick isOn={isChecked} />}
    </Tappable>
  );
}
