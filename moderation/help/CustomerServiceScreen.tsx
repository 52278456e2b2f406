import { useNavigation } from '@react-navigation/native';
import { useRef, useState, type ReactNode } from 'react';
import {
  ActivityIndicator,
  StyleSheet,
  Text,
  TextInput,
  View,
  type ScrollView,
} from 'react-native';
import { formatChatMessageTime } from '@/chat/core/timeFormat';
import { answerOfHelp } from '@/foundation/api/help';
import { ACCOUNT_SUPPORT_EMAIL } from '@/foundation/config/appConfig';
import { errorReason } from '@/foundation/errors/errorReason';
import { errorText } from '@/foundation/errors/errorText';
import { useStore } from '@/foundation/flow/store';
import { delay } from '@/foundation/flow/withTimeout';
import { language } from '@/foundation/i18n/language';
import { t as say, useTexts } from '@/foundation/i18n/texts';
import { openSupportMail } from '@/foundation/links/supportMail';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { theme } from '@/foundation/theme/theme';
import { timeZone } from '@/foundation/time/present';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { AppealPage } from '@/moderation/parts/AppealPage';

const common = commonStylesFor(theme);
const { v9, colors } = theme;

/** An answer that is there at once would look like a part of the question. */
const ANSWER_AFTER_MS = 600;
const LONGEST_QUESTION = 500;

const TOPICS = ['report', 'appeal'] as const;

interface Answer {
  text: string;
  /** The way to write an e-mail stands below it. */
  isUnanswered?: boolean;
}

interface Exchange {
  question: string;
  /** Missing until it has come. */
  answer?: Answer;
}

async function findAnswer(question: string): Promise<Answer> {
  const unknown = {
    text: say('support.unknown', { email: ACCOUNT_SUPPORT_EMAIL }),
    isUnanswered: true,
  };
  try {
    const text = await answerOfHelp(question);
    return text ? { text } : unknown;
  } catch (error) {
    // Some services have no help. Whatever else fails doesn't mean that the help has no answer.
    if (errorReason(error) === 'notFound') return unknown;
    return { text: errorText(error, 'failure.request'), isUnanswered: true };
  }
}

/** A chat with Vorna's help, and the way to write an e-mail where it doesn't know the answer. */
export function CustomerServiceScreen() {
  const t = useTexts();
  const locale = useStore(language);
  const zone = useStore(timeZone);
  const navigation = useNavigation();
  const scroll = useRef<ScrollView>(null);
  const [openedAt] = useState(Date.now);
  const [exchanges, setExchanges] = useState<readonly Exchange[]>([]);
  const ask = async (question: string, finding: Promise<Answer>) => {
    const asked: Exchange = { question };
    setExchanges((all) => [...all, asked]);
    const [answer] = await Promise.all([finding, delay(ANSWER_AFTER_MS)]);
    setExchanges((all) => all.map((one) => (one === asked ? { question, answer } : one)));
  };
  const writeMail = () => void openSupportMail('support.mailSubject');
  return (
    <AppealPage
      title={t('support.chatTitle')}
      scroll={scroll}
      footer={<QuestionField onAsk={(question) => void ask(question, findAnswer(question))} />}
    >
      <View
        aria-live="polite"
        onLayout={() => scroll.current?.scrollToEnd({ animated: true })}
        style={styles.lines}
      >
        <Text style={[common.subText, styles.time]}>
          {formatChatMessageTime(openedAt, locale, zone)}
        </Text>
        <FromSupport>
          <Text style={common.bodyText}>{t('support.greeting')}</Text>
        </FromSupport>
        <View style={styles.chips}>
          {TOPICS.map((topic) => (
            <Chip
              key={topic}
              label={t(`support.${topic}`)}
              onPress={() =>
                void ask(
                  t(`support.${topic}`),
                  Promise.resolve({ text: t(`support.${topic}Answer`) }),
                )
              }
            />
          ))}
          <Chip
            label={t('support.restricted')}
            onPress={() => navigation.navigate('ReportRestricted')}
          />
          <Chip label={t('support.write')} onPress={writeMail} />
        </View>
        {exchanges.map(({ question, answer }, index) => (
          <View key={index} style={styles.lines}>
            <View style={[styles.bubble, styles.own]}>
              <Text style={[common.bodyText, { color: colors.textOnSolidPrimary }]}>
                {question}
              </Text>
            </View>
            <FromSupport>
              {answer ? (
                <Text selectable style={common.bodyText}>
                  {answer.text}
                </Text>
              ) : (
                <ActivityIndicator size="small" color={v9.textSub} style={styles.wait} />
              )}
              {answer?.isUnanswered && (
                <Button kind="small" label={t('support.write')} onPress={writeMail} />
              )}
            </FromSupport>
          </View>
        ))}
      </View>
    </AppealPage>
  );
}

function FromSupport({ children }: { children: ReactNode }) {
  const t = useTexts();
  return (
    <View style={styles.line}>
      <SystemImAvatar name={t('support.agent')} size={AVATAR} radius={10} />
      <View style={[styles.bubble, styles.theirs]}>{children}</View>
    </View>
  );
}

const Chip = ({ label, onPress }: { label: string; onPress(): void }) => (
  <Tappable onPress={onPress} style={styles.chip}>
    <Text style={common.linkText}>{label}</Text>
  </Tappable>
);

function QuestionField({ onAsk }: { onAsk(question: string): void }) {
  const t = useTexts();
  const [text, setText] = useState('');
  const question = text.trim();
  const send = () => {
    if (!question) return;
    onAsk(question);
    setText('');
  };
  return (
    <View style={styles.field}>
      <TextInput
        aria-label={t('support.question')}
        placeholder={t('support.question')}
        placeholderTextColor={v9.textSub}
        maxLength={LONGEST_QUESTION}
        returnKeyType="send"
        submitBehavior="submit"
        // The same for browsers: the next question can be typed at once.
        blurOnSubmit={false}
        value={text}
        onChangeText={setText}
        onSubmitEditing={send}
        style={[common.inputField, styles.input]}
      />
      <Tappable
        aria-label={t('support.send')}
        disabled={!question}
        onPress={send}
        style={[styles.send, !question && common.btnDisabled]}
      >
        <Icon name="arrow-up" size={20} color={colors.textOnSolidPrimary} />
      </Tappable>
    </View>
  );
}

const AVATAR = 36;

const styles = StyleSheet.create({
  lines: { gap: 12 },
  time: { textAlign: 'center' },
  line: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  bubble: { flexShrink: 1, maxWidth: '82%', paddingHorizontal: 14, paddingVertical: 10, gap: 10 },
  theirs: { backgroundColor: v9.bgCard, borderRadius: 16, borderTopLeftRadius: 4 },
  own: {
    alignSelf: 'flex-end',
    backgroundColor: v9.brand,
    borderRadius: 16,
    borderTopRightRadius: 4,
  },
  wait: { height: 21 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginLeft: AVATAR + 8 },
  chip: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 22,
    backgroundColor: v9.bgCard,
  },
  field: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  input: { flex: 1, minWidth: 0 },
  send: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: v9.brand,
  },
});
