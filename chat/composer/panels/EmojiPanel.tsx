/*
 * Shows a row of tabs above a scrolling grid, which holds either the basic emoji or the pictures
 * of one sticker group. The chosen tab is the only state kept here. Each tap is handed to a
 * callback, so the draft and the sending belong to the caller. With the emoji tab open, a delete
 * and a send button float over the lower right corner of the grid.
 */
import { Image } from 'expo-image';
import { memo, useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import deletePicture from '@/assets/composer/delete.svg';
import { useTexts, type TextKey } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { shadow, typography } from '@/foundation/theme/tokens';
import { Tappable } from '@/foundation/ui/Tappable';
import { BASIC_EMOJI, type BasicEmojiKey } from '@/platform/im/engine/basicEmoji';
import { STICKER_GROUPS } from '@/platform/im/stickerPictures';

interface EmojiPanelProps {
  /**
   * Receives the character itself, not its bracketed key.
   */
  onSelectEmoji(character: string): void;
  /**
   * The group is the id from STICKER_GROUPS, not a position in that list, and the name is the
   * picture's key within the group. sendSticker takes the same pair as index and data.
   */
  onSticker(group: number, name: string): void;
  onDeleteEmoji(): void;
  onSubmitEditing(): void;
}

// Two keys stand for the heart; one button is enough.
const EMOJI = [...BASIC_EMOJI]
  .filter(([key]) => key !== '[TUIEmoji_Ai]')
  .map(([key, character]) => ({ key: key as BasicEmojiKey, character }));

/** Emoji go into the text, stickers go out at once. */
export function EmojiPanel({
  onSelectEmoji,
  onSticker,
  onDeleteEmoji,
  onSubmitEditing,
}: EmojiPanelProps) {
  const t = useTexts();
  const { colors, v9 } = useAppTheme().theme;
  // 0 stands for the basic emoji and works because no sticker group is expected to have that id. A
  // group with id 0 would be found below and take the place of the emoji grid.
  const [groupID, setGroupID] = useState(0);
  // Undefined means the emoji tab. The selected tab, the content of the grid and the floating
  // buttons all follow from this one value, so they can't disagree.
  const group = STICKER_GROUPS.find(({ id }) => id === groupID);
  // The floating buttons come after the grid so that they are drawn over it. A group has no icon
  // of its own: its first picture stands on the tab, so the order of the pictures matters.
  return (
    <View style={[styles.panel, { borderTopColor: v9.divider }]}>
      <View role="tablist" style={styles.tabs}>
        <Tab label={t('composer.basicEmoji')} isOn={!group} onPress={() => setGroupID(0)}>
          <Text style={styles.tabEmoji}>🙂</Text>
        </Tab>
        {STICKER_GROUPS.map(({ id, pictures }) => (
          <Tab
            key={id}
            label={t('composer.stickers', { number: id })}
            isOn={id === groupID}
            onPress={() => setGroupID(id)}
          >
            <Image source={Object.values(pictures)[0]} style={styles.tabPicture} />
          </Tab>
        ))}
      </View>
      <ScrollView
        // A grid of its own for each group begins at its top.
        key={groupID}
        keyboardShouldPersistTaps="always"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.grid}
      >
        {group
          ? Object.entries(group.pictures).map(([name, picture]) => (
              <Tappable
                key={`${groupID}-${name}`}
                aria-label={name}
                onPress={() => onSticker(groupID, name)}
                style={styles.cell}
              >
                <Image source={picture} style={styles.sticker} />
              </Tappable>
            ))
          : EMOJI.map(({ key, character }) => (
              <EmojiCell
                key={key}
                name={`Emoji.${key}`}
                character={character}
                onPress={onSelectEmoji}
              />
            ))}
      </ScrollView>
      {!group && (
        <View style={styles.floating}>
          <Tappable
            aria-label={t('composer.deleteEmoji')}
            onPress={onDeleteEmoji}
            style={styles.action}
          >
            <View style={[styles.button, { backgroundColor: v9.bgCard }]}>
              <Image source={deletePicture} style={styles.delete} />
            </View>
          </Tappable>
          <Tappable onPress={onSubmitEditing} style={styles.action}>
            <View style={[styles.button, { backgroundColor: v9.brand }]}>
              <Text style={[styles.send, { color: colors.textOnSolidPrimary }]}>
                {t('Chat.SEND')}
              </Text>
            </View>
          </Tappable>
        </View>
      )}
    </View>
  );
}

interface TabProps {
  label: string;
  isOn: boolean;
  onPress(): void;
  children: ReactNode;
}

/**
 * The pressable area is 48 by 44, larger than the 40 by 28 pill that shows the selection, which
 * keeps the tabs easy to hit.
 */
function Tab({ label, isOn, onPress, children }: TabProps) {
  const { v9 } = useAppTheme().theme;
  return (
    <Tappable
      role="tab"
      aria-label={label}
      aria-selected={isOn}
      onPress={onPress}
      style={styles.tab}
    >
      <View style={[styles.pill, isOn && { backgroundColor: v9.bgField }]}>{children}</View>
    </Tappable>
  );
}

interface EmojiCellProps {
  /**
   * Limited to the emoji texts, so that a key without a translated name fails the type check where
   * the grid builds it.
   */
  name: Extract<TextKey, `Emoji.${string}`>;
  character: string;
  onPress(character: string): void;
}

/**
 * The grid passes onSelectEmoji on unwrapped, and the closure with the character is made in here.
 * An inline function in the grid would be new on each render and defeat the memo, as would a
 * caller that passes a new callback each time.
 */
const EmojiCell = memo(function EmojiCell({ name, character, onPress }: EmojiCellProps) {
  const t = useTexts();
  // The names carry brackets, which a screen reader should not read out: "[Smile]" becomes
  // "Smile".
  return (
    <Tappable
      aria-label={t(name).slice(1, -1)}
      onPress={() => onPress(character)}
      style={styles.cell}
    >
      <Text allowFontScaling={false} style={styles.emoji}>
        {character}
      </Text>
    </Tappable>
  );
});

/**
 * A cell of 12.5% puts eight in a row. The floating buttons reach 48 up from the bottom (44 high,
 * 4 off the edge), so the grid's bottom padding of 52 lets the last row scroll clear of them.
 * Change these together. With box-none the floating row itself takes no touches, only its buttons
 * do.
 */
const styles = StyleSheet.create({
  panel: { height: 260, borderTopWidth: StyleSheet.hairlineWidth },
  tabs: { flexDirection: 'row', paddingHorizontal: 6, height: 44, alignItems: 'center' },
  tab: { width: 48, height: 44, alignItems: 'center', justifyContent: 'center' },
  pill: {
    width: 40,
    height: 28,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
  },
  tabEmoji: { ...typography.subheading },
  tabPicture: { width: 22, height: 22 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: 4, paddingBottom: 52 },
  cell: { width: '12.5%', height: 44, alignItems: 'center', justifyContent: 'center' },
  emoji: { fontSize: 24, lineHeight: 32 },
  sticker: { width: 38, height: 38 },
  floating: {
    position: 'absolute',
    right: 12,
    bottom: 4,
    flexDirection: 'row',
    pointerEvents: 'box-none',
  },
  action: { width: 56, height: 44, alignItems: 'center', justifyContent: 'center' },
  button: {
    width: 48,
    height: 32,
    borderRadius: 16,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: shadow.low,
  },
  delete: { width: 24, height: 16 },
  send: { ...typography.small, fontWeight: '600' },
});
