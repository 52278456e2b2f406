/*
 * Greets the user in an empty chat and offers four cards with questions. Whether an assistant
 * model is configured decides both the subtitle and the set of cards: suggestions for the model,
 * or questions that the help can answer. A tap passes the card's title to onPickPrompt, and what
 * happens with it is up to the parent.
 */
import { StyleSheet, Text, View } from 'react-native';
import { hasAssistantModel } from '@/foundation/config/appConfig';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';

/**
 * Pairs of text keys: the title, which is also the question asked, and the line below it. The
 * titles serve as React keys, so none may occur twice within one list.
 */
const SUGGESTIONS = [
  ['aiAssistant.suggestWallet', 'aiAssistant.suggestWalletSub'],
  ['aiAssistant.suggestNews', 'aiAssistant.suggestNewsSub'],
  ['aiAssistant.suggestReply', 'aiAssistant.suggestReplySub'],
  ['aiAssistant.suggestIdentity', 'aiAssistant.suggestIdentitySub'],
] as const;

/** Questions that the help answers. */
const HELP = [
  ['aiAssistant.helpFriend', 'aiAssistant.helpFriendSub'],
  ['aiAssistant.helpPacket', 'aiAssistant.helpPacketSub'],
  ['aiAssistant.helpKey', 'aiAssistant.helpKeySub'],
  ['aiAssistant.suggestIdentity', 'aiAssistant.suggestIdentitySub'],
] as const;

/** Shown before the first question of a chat, with suggestions. */
export function AiWelcome({ onPickPrompt }: { onPickPrompt: (prompt: string) => void }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  // Read once per render, so that the subtitle and the cards can't disagree.
  const hasModel = hasAssistantModel();
  // The tap hands over the translated title, not its key: the question is asked in the words that
  // the card shows. Changing a title in the texts therefore changes the question too.
  return (
    <View style={styles.welcome}>
      <View style={[styles.mark, { backgroundColor: theme.v9.brand }]}>
        <Icon name="sparkles" size={32} color={theme.colors.textOnSolidPrimary} />
      </View>
      <Text role="heading" style={[common.titleMd, styles.centred]}>
        {t('aiAssistant.welcomeTitle')}
      </Text>
      <Text style={[common.emptySubtitle, styles.about]}>
        {t(hasModel ? 'aiAssistant.welcomeSubtitle' : 'aiAssistant.helpSubtitle')}
      </Text>
      <View style={styles.cards}>
        {(hasModel ? SUGGESTIONS : HELP).map(([title, about]) => (
          <Tappable
            key={title}
            aria-label={t(title)}
            onPress={() => onPickPrompt(t(title))}
            style={[common.card, styles.card]}
          >
            <Text style={[styles.cardTitle, { color: theme.v9.textTitle }]}>{t(title)}</Text>
            <Text style={common.subText}>{t(about)}</Text>
          </Tappable>
        ))}
      </View>
    </View>
  );
}

/**
 * A basis of 45% puts two cards in a row, as three would need 135%. In a width of 360 that is 162
 * + 12 + 162 = 336, and flexGrow shares out the remaining 24.
 */
const styles = StyleSheet.create({
  welcome: { alignItems: 'center', paddingTop: 32, gap: 8 },
  mark: {
    width: 64,
    height: 64,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 8,
  },
  centred: { textAlign: 'center' },
  about: { maxWidth: 300, marginBottom: 16 },
  cards: { flexDirection: 'row', flexWrap: 'wrap', gap: 12, alignSelf: 'stretch' },
  card: { flexGrow: 1, flexBasis: '45%', minHeight: 92, padding: 14, gap: 4 },
  cardTitle: { ...typography.body, lineHeight: 20, fontWeight: '600' },
});
