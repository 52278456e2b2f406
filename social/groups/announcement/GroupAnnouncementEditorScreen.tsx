import { useQuery } from '@tanstack/react-query';
import { useState, type ReactNode } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { groupSettingsQuery } from '@/foundation/api/groups';
import { useTexts } from '@/foundation/i18n/texts';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { useLeave } from '@/foundation/navigation/useLeave';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { SwitchRow } from '@/foundation/ui/SwitchRow';
import { useAction } from '@/foundation/ui/useAction';
import { Tappable } from '@/foundation/ui/Tappable';
import { TextPrompt } from '@/foundation/ui/layers/TextPrompt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import {
  normalizeLinkInput,
  GROUP_ANNOUNCEMENT_MAX_LENGTH,
  truncateAnnouncementText,
  appendLine,
} from './announcementText';
import { saveAnnouncement } from './saveAnnouncement';

const EMOJI = [...'😀😂😍😎🥳🤝🔥🎉👍🙏💡✨🧠📌☕'];

/** Where an owner or admin writes to the whole group. */
export function GroupAnnouncementEditorScreen({ route }: ScreenProps<'GroupAnnouncementEditor'>) {
  const { groupID } = route.params;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const leave = useLeave();
  const before = useQuery(groupSettingsQuery(groupID)).data?.announcement;
  // The user's own text stays, even if the stored announcement loads later.
  const [typed, setTyped] = useState<string>();
  const [isForAll, setForAll] = useState<boolean>();
  const [isPickingEmoji, setPickingEmoji] = useState(false);
  const [isLinking, setLinking] = useState(false);
  const text = typed ?? before?.content ?? '';
  const mentionAll = isForAll ?? before?.mentionAll ?? false;
  const write = (next: string) => setTyped(truncateAnnouncementText(next));

  const publish = useAction(async (content: string) => {
    await saveAnnouncement(groupID, { content, mentionAll });
    leave();
  }, 'groupAnnouncement.saveFailed');
  const save = () => {
    const content = text.trim();
    if (!content) return showToast({ type: 'info', text1: t('groupAnnouncement.contentRequired') });
    const isUnchanged = content === before?.content && mentionAll === before.mentionAll;
    if (isUnchanged) return leave();
    void publish.run(content);
  };
  const insertLink = async (address: string) => {
    const url = normalizeLinkInput(address);
    if (url) write(appendLine(text, url));
    else showToast({ type: 'info', text1: t('groupAnnouncement.linkInvalid') });
    return url !== undefined;
  };
  return (
    <Page
      title={t('groupAnnouncement.edit')}
      footer={<Button label={t('common.save')} loading={publish.isRunning} onPress={save} />}
    >
      <View style={[common.card, styles.paper]}>
        <TextInput
          multiline
          editable={!publish.isRunning}
          aria-label={t('groupAnnouncement.content')}
          placeholder={t('groupAnnouncement.contentPlaceholder')}
          placeholderTextColor={theme.v9.textSub}
          value={text}
          onChangeText={write}
          style={[common.bodyText, styles.field]}
        />
        {isPickingEmoji && (
          <View style={styles.emoji}>
            {EMOJI.map((emoji) => (
              <Tappable
                key={emoji}
                onPress={() => {
                  write(text + emoji);
                  setPickingEmoji(false);
                }}
                style={styles.aid}
              >
                <Text style={styles.character}>{emoji}</Text>
              </Tappable>
            ))}
          </View>
        )}
        <View style={styles.aids}>
          <ToolbarButton
            label={t('groupAnnouncement.emoji')}
            onPress={() => setPickingEmoji(!isPickingEmoji)}
          >
            <Icon name="happy-outline" size={22} color={theme.v9.brandDeep} />
          </ToolbarButton>
          <ToolbarButton label={t('groupAnnouncement.link')} onPress={() => setLinking(true)}>
            <Icon name="link-outline" size={22} color={theme.v9.brandDeep} />
          </ToolbarButton>
          <ToolbarButton
            label={t('groupAnnouncement.numberedList')}
            onPress={() => write(appendLine(text, '1. '))}
          >
            <Text style={[styles.number, { color: theme.v9.brandDeep }]}>1.</Text>
          </ToolbarButton>
          <ToolbarButton
            label={t('groupAnnouncement.bulletList')}
            onPress={() => write(appendLine(text, '- '))}
          >
            <Icon name="list-outline" size={22} color={theme.v9.brandDeep} />
          </ToolbarButton>
          <Text style={[common.subText, styles.count]}>
            {`${[...text].length} / ${GROUP_ANNOUNCEMENT_MAX_LENGTH}`}
          </Text>
        </View>
      </View>
      <ListGroup>
        <SwitchRow
          title={t('groupAnnouncement.notifyAll')}
          value={mentionAll}
          onChange={setForAll}
        />
      </ListGroup>
      <Text style={common.cardHint}>{t('groupAnnouncement.notifyAllHint')}</Text>
      <TextPrompt
        visible={isLinking}
        title={t('groupAnnouncement.insertLinkTitle')}
        placeholder={t('groupAnnouncement.linkPlaceholder')}
        onSave={insertLink}
        onClose={() => setLinking(false)}
      />
    </Page>
  );
}

interface AidProps {
  label: string;
  onPress(): void;
  children: ReactNode;
}

/** A button that inserts something into the text. */
const ToolbarButton = ({ label, onPress, children }: AidProps) => (
  <Tappable aria-label={label} onPress={onPress} style={styles.aid}>
    {children}
  </Tappable>
);

const styles = StyleSheet.create({
  paper: { paddingBottom: 6, gap: 4 },
  field: { minHeight: 180, padding: 0, lineHeight: 22, textAlignVertical: 'top', outlineWidth: 0 },
  emoji: { flexDirection: 'row', flexWrap: 'wrap' },
  aids: { flexDirection: 'row', alignItems: 'center', marginLeft: -10 },
  aid: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  character: { fontSize: 24, lineHeight: 30 },
  number: { ...typography.title, fontWeight: '600' },
  count: { marginLeft: 'auto' },
});
