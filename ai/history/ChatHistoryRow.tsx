import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import type { ChatHistorySummary } from '@/foundation/api/assistant/history';
import { useStore } from '@/foundation/flow/store';
import { language } from '@/foundation/i18n/language';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { timeZone } from '@/foundation/time/present';
import { Icon } from '@/foundation/ui/Icon';
import { wholeCharacters } from '@/foundation/ui/people/wholeCharacters';
import { Tappable } from '@/foundation/ui/Tappable';
import { formatHistoryTime } from './historyTime';

interface HistoryRowProps {
  chat: ChatHistorySummary;
  /** This chat is being opened, shared or deleted. */
  isWorking: boolean;
  disabled: boolean;
  onOpen: () => void;
  onMenu: () => void;
}

/** A row of the chat history. */
export function ChatHistoryRow({ chat, isWorking, disabled, onOpen, onMenu }: HistoryRowProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const locale = useStore(language);
  const zone = useStore(timeZone);
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  const title = chat.title.trim() || t('aiAssistant.historyUntitled');
  return (
    <View style={styles.row}>
      <Tappable
        feedback="highlight"
        disabled={disabled}
        onPress={onOpen}
        style={[common.pictureRow, styles.open]}
      >
        <View style={[common.iconTile, { backgroundColor: v9.iconTileBg }]}>
          <Text
            aria-hidden
            allowFontScaling={false}
            style={[styles.letter, { color: v9.brandDeep }]}
          >
            {wholeCharacters(title)[0]}
          </Text>
        </View>
        <View style={common.pictureRowTexts}>
          <Text numberOfLines={2} style={common.rowTitle}>
            {title}
          </Text>
          <Text style={common.subText}>{formatHistoryTime(chat.createdAt, locale, zone)}</Text>
        </View>
      </Tappable>
      {isWorking ? (
        <ActivityIndicator size="small" color={v9.brandDeep} style={styles.menu} />
      ) : (
        <Tappable
          aria-label={t('aiAssistant.historyMenu')}
          disabled={disabled}
          onPress={onMenu}
          style={styles.menu}
        >
          <Icon name="ellipsis-vertical" size={18} color={v9.textSub} />
        </Tappable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'stretch' },
  open: { flex: 1, minWidth: 0, paddingRight: 0 },
  letter: { ...typography.title, fontWeight: '600' },
  menu: { width: 48, alignItems: 'center', justifyContent: 'center' },
});
