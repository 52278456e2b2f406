import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Sheet } from './layers/Sheet';
import { ListRow } from './ListRow';
import { Tappable } from './Tappable';
import { Tick } from './Tick';

interface OptionRowProps<Option extends string> {
  title: string;
  options: Readonly<Record<Option, PlainTextKey>>;
  value: Option;
  /** Has a name, but can't be chosen here. */
  unoffered?: string;
  isWaiting?: boolean;
  /** The option in force can be chosen, too, such as one that only follows the phone until then. */
  confirmsPresent?: boolean;
  /** Left out for users who can only read the options. */
  onChoose?(option: Option): void;
}

/** A row with the chosen option; a tap offers the others in a sheet. */
export function OptionRow<Option extends string>(props: OptionRowProps<Option>) {
  const { title, options, value, unoffered, isWaiting, confirmsPresent, onChoose } = props;
  const offered = (Object.keys(options) as Option[]).filter((option) => option !== unoffered);
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const [isChoosing, setChoosing] = useState(false);
  const nameOf = (option: Option) => {
    const key: PlainTextKey = options[option];
    return t(key);
  };
  return (
    <>
      <ListRow
        title={title}
        value={nameOf(value)}
        chevron={!!onChoose}
        isWaiting={isWaiting}
        onPress={onChoose && (() => setChoosing(true))}
      />
      <Sheet visible={isChoosing} onClose={() => setChoosing(false)} title={title}>
        <View role="radiogroup">
          {offered.map((option) => (
            <Tappable
              key={option}
              role="radio"
              aria-checked={option === value}
              feedback="highlight"
              onPress={() => {
                setChoosing(false);
                if (confirmsPresent || option !== value) onChoose?.(option);
              }}
              style={styles.option}
            >
              <Text style={[common.rowTitle, styles.label]}>{nameOf(option)}</Text>
              <Tick isOn={option === value} />
            </Tappable>
          ))}
        </View>
      </Sheet>
    </>
  );
}

const styles = StyleSheet.create({
  option: { minHeight: 54, flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { flexGrow: 1 },
});
