/*
 * Draws a titled row of tiles, one for each effect, of which one can be marked as chosen. It keeps
 * no state: a press reports the effect's name, and the mark moves when the caller passes the new
 * name back as chosen. If the change fails and the caller's value stays, so does the mark.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon, type IconName } from '@/foundation/ui/Icon';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';

/**
 * Name is the union of codes that the caller works with, so a misspelt name in a list doesn't
 * compile and onChoose hands back a code rather than any string.
 */
export interface Effect<Name extends string> {
  name: Name;
  /**
   * A text key, which is translated when the tile is drawn and so follows the language.
   */
  label: PlainTextKey;
  icon: IconName;
}

interface EffectChoiceProps<Name extends string> {
  title: string;
  effects: readonly Effect<Name>[];
  /**
   * A plain string, so it may hold a name that isn't in the list. Then no tile is marked.
   */
  chosen: string;
  /**
   * Called for each press, also on the tile that is already chosen.
   */
  onChoose(name: Name): void;
}

/** A choice of one effect. */
export function EffectChoice<Name extends string>(props: EffectChoiceProps<Name>) {
  const { title, effects, chosen, onChoose } = props;
  const t = useTexts();
  const { theme } = useAppTheme();
  const { v9 } = theme;
  const common = commonStylesFor(theme);
  return (
    <View style={styles.choice}>
      <Text role="heading" style={common.fieldLabel}>
        {title}
      </Text>
      <View role="radiogroup" aria-label={title} style={styles.effects}>
        {effects.map(({ name, label, icon }) => {
          // If chosen is 'KTV', just the tile of that name gets the brand colours and the border.
          // The other tiles have a transparent border of the same width, so nothing shifts when
          // the mark moves.
          const isChosen = name === chosen;
          const color = isChosen ? v9.brandDeep : v9.textSub;
          return (
            <Tappable
              key={name}
              role="radio"
              aria-checked={isChosen}
              onPress={() => onChoose(name)}
              style={styles.effect}
            >
              <View
                style={[
                  styles.tile,
                  { backgroundColor: isChosen ? v9.brandSoft : v9.bgPage },
                  isChosen && { borderColor: v9.brandDeep },
                ]}
              >
                <Icon name={icon} size={24} color={color} />
              </View>
              <Text {...SNUG_TEXT} style={[styles.label, { color }]}>
                {t(label)}
              </Text>
            </Tappable>
          );
        })}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  choice: { gap: 8 },
  effects: { flexDirection: 'row', gap: 8 },
  effect: { flex: 1, alignItems: 'center', gap: 4 },
  tile: {
    alignSelf: 'stretch',
    height: 56,
    borderRadius: 12,
    borderWidth: 1,
    borderColor: 'transparent',
    alignItems: 'center',
    justifyContent: 'center',
  },
  label: { ...typography.caption },
});
