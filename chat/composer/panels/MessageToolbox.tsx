/*
 * Lays out the composer's tools as tiles, four to a row, and runs the one that is tapped. The
 * tools come from the composerTools store and keep its order. Each may decide through isFor
 * whether it suits the open conversation, given the target and the friend list. A tap closes the
 * panel and then hands the same target to the tool.
 */
import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { StoreName } from '@/platform/im/constants';
import { composerTools } from './tools';
import type { ComposerTool, ToolTarget } from './tools.types';

interface ToolboxProps {
  target: ToolTarget;
  closeToolbox(): void;
}

export function MessageToolbox({ target, closeToolbox }: ToolboxProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const tools = useStore(composerTools);
  // The two may become friends while the panel is open.
  const friendList = useEngineData(StoreName.FRIEND, 'friendList');
  // Undefined says that the list has not been read yet, which a tool must be able to tell from
  // having no friends.
  const friends = useEngineData(StoreName.FRIEND, 'isFriendListRead') ? friendList : undefined;
  const use = (tool: ComposerTool) => {
    // Closes the panel first, so that a second tap can't open the tool twice.
    closeToolbox();
    // The target is the one from this render, so the tool doesn't depend on the panel still being
    // there.
    tool.use(target);
  };
  // A tool without isFor yields undefined and is shown; only an explicit false hides it. The cast
  // on the label merely satisfies the type of t, and the tool's own key is still looked up.
  return (
    <View style={[styles.panel, { borderTopColor: v9.divider }]}>
      {tools
        .filter(({ isFor }) => isFor?.(target, friends) ?? true)
        .map((tool) => (
          <Tappable key={tool.name} onPress={() => use(tool)} style={styles.tool}>
            <View style={[styles.tile, { backgroundColor: v9.bgCard }]}>
              <Image aria-hidden source={tool.picture} style={styles.picture} />
            </View>
            <Text {...SNUG_TEXT} style={[styles.label, { color: v9.textSub }]}>
              {t(tool.label as 'Chat.ALBUM')}
            </Text>
          </Tappable>
        ))}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    paddingHorizontal: 8,
    paddingVertical: 12,
    rowGap: 12,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  tool: { width: '25%', alignItems: 'center', gap: 6 },
  tile: { width: 52, height: 52, borderRadius: 12, alignItems: 'center', justifyContent: 'center' },
  picture: { width: 24, height: 24 },
  label: { ...typography.small, paddingHorizontal: 4 },
});
