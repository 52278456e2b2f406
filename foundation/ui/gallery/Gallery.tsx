import { useNavigation } from '@react-navigation/native';
import { useState, type ReactNode } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { changeLanguage, language, type AppLocale } from '@/foundation/i18n/language';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme, type ThemePreference } from '@/foundation/theme/theme';
import { typography, v9LightColors } from '@/foundation/theme/tokens';
import { PostActionSheet } from '@/foundation/ui/layers/ActionSheet';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Badge } from '@/foundation/ui/Badge';
import { Button } from '@/foundation/ui/Button';
import { ThemedConfirmDialog } from '@/foundation/ui/layers/ConfirmDialog';
import {
  AVATAR_MENTION_ALL,
  GROUP_AVATAR_AVCHATROOM,
  GROUP_AVATAR_DEFAULT,
  GROUP_AVATAR_MEETING,
  GROUP_AVATAR_PUBLIC,
  GROUP_AVATAR_WORK,
} from '@/foundation/ui/people/defaultPictures';
import { EmptyState, LoadingState } from '@/foundation/ui/page/EmptyState';
import { gallerySamples, type GallerySamples } from './gallerySamples';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Toast } from '@/foundation/ui/toasts/NoticeToast';
import { Page } from '@/foundation/ui/page/Page';
import { OptionRow } from '@/foundation/ui/OptionRow';
import { PillTabs } from '@/foundation/ui/PillTabs';
import { PointsCoin } from '@/foundation/ui/PointsCoin';
import { SearchField } from '@/foundation/ui/SearchField';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { SheetAction } from '@/foundation/ui/layers/SheetAction';
import { Slider } from '@/foundation/ui/Slider';
import { SvgQrCode } from '@/foundation/ui/SvgQrCode';
import { SwitchRow } from '@/foundation/ui/SwitchRow';
import { TextPrompt } from '@/foundation/ui/layers/TextPrompt';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { UserRow } from '@/foundation/ui/people/UserRow';

const PREFERENCES: { key: ThemePreference; label: string }[] = [
  { key: 'light', label: 'Light' },
  { key: 'dark', label: 'Dark' },
  { key: 'system', label: 'System' },
];
const LANGUAGES: { key: AppLocale; label: string }[] = [
  { key: 'en', label: 'English' },
  { key: 'zh', label: '中文' },
];

/** Every shared part of the look on one page, for the people who build with them. */
export function Gallery() {
  const { preference, setPreference } = useAppTheme();
  const locale = useStore(language);
  const samples = gallerySamples[locale];
  return (
    <Page title={samples.title}>
      <PillTabs
        tabs={PREFERENCES}
        active={preference}
        onChange={(key) => void setPreference(key)}
      />
      <PillTabs tabs={LANGUAGES} active={locale} onChange={(key) => void changeLanguage(key)} />
      <People samples={samples} />
      <Rows samples={samples} />
      <Choice samples={samples} />
      <Buttons samples={samples} />
      <Messages samples={samples} />
      <Fields samples={samples} />
      <Pictures samples={samples} />
      <Type samples={samples} />
      <Colours samples={samples} />
      <Nothing samples={samples} />
    </Page>
  );
}

interface SectionProps {
  samples: GallerySamples;
}

function Section({ title, children }: { title: string; children: ReactNode }) {
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <View style={styles.section}>
      <Text role="heading" style={common.sectionTitle}>
        {title}
      </Text>
      {children}
    </View>
  );
}

function People({ samples }: SectionProps) {
  const common = commonStylesFor(useAppTheme().theme);
  const groups = [
    GROUP_AVATAR_DEFAULT,
    GROUP_AVATAR_WORK,
    GROUP_AVATAR_PUBLIC,
    GROUP_AVATAR_MEETING,
    GROUP_AVATAR_AVCHATROOM,
    AVATAR_MENTION_ALL,
  ];
  return (
    <Section title={samples.people}>
      <View style={[common.card, styles.wrap]}>
        {samples.names.map((name, index) => (
          <View key={name}>
            <SystemImAvatar size={48} name={name} />
            {index < 3 && (
              <Badge value={['3', '99+', undefined][index]} containerStyle={styles.onAvatar} />
            )}
          </View>
        ))}
        <SystemImAvatar size={48} userId="administrator" styles={styles.outlined} />
        <SystemImAvatar size={48} />
        {groups.map((uri) => (
          <SystemImAvatar key={uri} size={48} uri={uri} />
        ))}
      </View>
    </Section>
  );
}

function Rows({ samples }: SectionProps) {
  const navigation = useNavigation();
  const open = (text1: string) => () => showToast({ text1 });
  return (
    <Section title={samples.rows}>
      <ListGroup>
        <ListRow
          left={<SystemImAvatar name={samples.names[0]} />}
          title={samples.names[0] ?? ''}
          subtitle={samples.lastMessage}
          right={<Badge value="2" />}
          onPress={open(samples.names[0] ?? '')}
        />
        <ListRow
          icon="notifications-outline"
          title={samples.notifications}
          value={samples.on}
          chevron
          onPress={open(samples.notifications)}
        />
        <ListRow
          icon="log-out-outline"
          title={samples.signOut}
          destructive
          onPress={open(samples.signOut)}
        />
        <ListRow title={samples.longTitle} value={samples.on} chevron onPress={open(samples.on)} />
        <ListRow title={samples.notifications} value={samples.longName} disabled chevron />
        <ListRow title={samples.edit} value={samples.on} chevron isWaiting onPress={() => {}} />
        <ListRow
          icon="chatbubbles-outline"
          title={samples.plainChats}
          chevron
          onPress={() => navigation.navigate('PlainChats')}
        />
      </ListGroup>
    </Section>
  );
}

const WHOSE = {
  everyone: 'privacy.whoCanMessage.everyone',
  friends: 'privacy.whoCanMessage.friends',
} as const;

function Choice({ samples }: SectionProps) {
  const [chosen, setChosen] = useState(samples.names[0]);
  const [isOn, setOn] = useState(true);
  const [whose, setWhose] = useState<keyof typeof WHOSE>('everyone');
  const [volume, setVolume] = useState(40);
  const people = [...samples.names.slice(0, 2), samples.longName];
  return (
    <ListGroup>
      {people.map((name) => (
        <UserRow
          key={name}
          user={{ userID: name, name, about: samples.lastMessage }}
          isChecked={name === chosen}
          onPress={() => setChosen(name)}
        />
      ))}
      <UserRow
        disabled
        isChecked={false}
        user={{ userID: 'away', name: samples.names[2] ?? '' }}
        onPress={() => {}}
      />
      <View style={styles.slider}>
        <Slider
          label={samples.volume}
          value={volume}
          maximumValue={100}
          step={10}
          onValueChange={setVolume}
        />
      </View>
      <SwitchRow title={samples.pin} value={isOn} onChange={setOn} />
      <SwitchRow title={samples.notifications} value={!isOn} onChange={() => setOn(!isOn)} />
      <OptionRow
        title={samples.notifications}
        options={WHOSE}
        value={whose}
        onChoose={(choice) => setWhose(choice)}
      />
      <ListRow title={samples.edit} value={samples.longName} chevron onPress={() => {}} />
    </ListGroup>
  );
}

function Nothing({ samples }: SectionProps) {
  const common = commonStylesFor(useAppTheme().theme);
  const action = { label: samples.start, onPress: () => showToast({ text1: samples.start }) };
  return (
    <>
      {(
        ['chats', 'people', 'search', 'notices', 'moments', 'live', 'wallet', 'offline'] as const
      ).map((drawing) => (
        <View key={drawing} style={common.card}>
          <EmptyState
            drawing={drawing}
            title={drawing === 'offline' ? samples.failed : samples.emptyTitle}
            subtitle={drawing === 'chats' ? samples.emptyText : undefined}
            action={drawing === 'offline' ? { ...action, label: samples.retry } : action}
          />
        </View>
      ))}
      <View style={common.card}>
        <EmptyState icon="chatbubbles-outline" title={samples.emptyTitle} />
        <LoadingState />
      </View>
    </>
  );
}

function Buttons({ samples }: SectionProps) {
  const press = () => showToast({ type: 'success', text1: samples.saved });
  return (
    <Section title={samples.buttons}>
      <View style={styles.buttons}>
        <Button label={samples.send} icon="paper-plane" onPress={press} style={styles.grow} />
        <Button kind="tonal" label={samples.invite} onPress={press} style={styles.grow} />
      </View>
      <View style={styles.buttons}>
        <Button kind="outline" label={samples.edit} onPress={press} style={styles.grow} />
        <Button kind="danger" label={samples.remove} onPress={press} style={styles.grow} />
        <Button kind="dangerOutline" label={samples.block} onPress={press} style={styles.grow} />
      </View>
      <View style={styles.buttons}>
        <Button label={samples.save} loading onPress={press} />
        <Button label={samples.save} disabled onPress={press} />
        <Button kind="tonal" label={samples.save} loading onPress={press} />
        <Button kind="small" label={samples.follow} onPress={press} style={styles.centred} />
      </View>
    </Section>
  );
}

type Shown = 'actions' | 'sheet' | 'prompt' | 'confirm' | 'busy' | 'notice' | null;

function Messages({ samples }: SectionProps) {
  const [shown, setShown] = useState<Shown>(null);
  const close = () => setShown(null);
  const entries: Record<string, () => void> = {
    'Alert 1': () => showThemedAlert({ title: samples.saved, message: samples.longText }),
    'Alert 2': () =>
      showThemedAlert({
        title: samples.leaveTitle,
        message: samples.leaveText,
        buttons: [
          { text: samples.leave, style: 'destructive' },
          { text: samples.cancel, style: 'cancel' },
        ],
      }),
    'Alert 3': () =>
      showThemedAlert({
        title: samples.deniedTitle,
        message: samples.leaveText,
        detail: 'support@vorna.example',
        detailLabel: samples.email,
        detailPosition: 'belowActions',
        detailAction: {
          text: samples.copy,
          onPress: () => showToast({ type: 'success', text1: samples.saved }),
        },
        contentAlign: 'center',
        cancelable: false,
        buttons: [
          { text: samples.send, style: 'default' },
          { text: samples.invite },
          { text: samples.cancel, style: 'cancel' },
        ],
      }),
    Inline: () =>
      showThemedAlert({
        message: samples.lastMessage,
        layout: 'inline',
        buttons: [{ text: samples.start }],
      }),
    Stacked: () =>
      showThemedAlert({
        message: samples.lastMessage,
        layout: 'stacked',
        buttons: [{ text: samples.start }],
      }),
    Confirm: () => setShown('confirm'),
    Busy: () => {
      setShown('busy');
      setTimeout(close, 2000);
    },
    Actions: () => setShown('actions'),
    Sheet: () => setShown('sheet'),
    Prompt: () => setShown('prompt'),
    Toast: () => showToast({ text1: samples.saved, text2: samples.longText }),
    Failure: () => showToast({ type: 'error', text1: samples.failed }),
    Reward: () => showToast({ type: 'reward', props: { title: samples.reward, amount: '+120' } }),
    Review: () =>
      showToast({
        type: 'reward',
        props: { title: samples.reward, review: true, reviewText: samples.review },
      }),
    Notice: () => setShown('notice'),
  };
  return (
    <Section title={samples.messages}>
      <View style={styles.buttons}>
        {Object.entries(entries).map(([label, show]) => (
          <Button key={label} kind="small" label={label} onPress={show} />
        ))}
      </View>
      <ThemedConfirmDialog
        visible={shown === 'confirm' || shown === 'busy'}
        title={samples.leaveTitle}
        message={samples.leaveText}
        cancelText={samples.cancel}
        confirmText={samples.leave}
        danger
        loading={shown === 'busy'}
        onCancel={close}
        onConfirm={close}
      />
      <Sheet
        visible={shown === 'sheet'}
        onClose={close}
        title={samples.sheetTitle}
        left={<SheetAction label={samples.cancel} onPress={close} />}
        right={<SheetAction isMain isReady={false} label={samples.next} onPress={close} />}
        footer={
          <Button label={samples.wrong} onPress={() => showThemedAlert({ title: samples.saved })} />
        }
      >
        <Choice samples={samples} />
      </Sheet>
      <TextPrompt
        visible={shown === 'prompt'}
        title={samples.prompt}
        initialText={samples.names[0]}
        onClose={close}
        onSave={async () => true}
      />
      <PostActionSheet
        visible={shown === 'actions'}
        title={samples.lastMessage}
        cancelLabel={samples.cancel}
        onClose={close}
        actions={[
          { key: 'call', label: samples.call, icon: 'call-outline', onPress: () => {} },
          { key: 'edit', label: samples.edit, icon: 'create-outline', onPress: () => {} },
          {
            key: 'remove',
            label: samples.remove,
            icon: 'trash-outline',
            destructive: true,
            onPress: () => showToast({ text1: samples.remove }),
          },
        ]}
      />
      <Toast text={samples.lastMessage} visible={shown === 'notice'} setVisible={close} />
    </Section>
  );
}

function Fields({ samples }: SectionProps) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const [keyword, setKeyword] = useState('');
  const [name, setName] = useState(samples.names[0] ?? '');
  const [tab, setTab] = useState<'chats' | 'people'>('chats');
  return (
    <Section title={samples.fields}>
      <SearchField value={keyword} onChangeText={setKeyword} placeholder={samples.search} />
      <SearchField
        value={name}
        onChangeText={setName}
        onSearch={() => showToast({ text1: name })}
        placeholder={samples.search}
      />
      <TextInput
        aria-label={samples.prompt}
        placeholder={samples.prompt}
        placeholderTextColor={theme.v9.textSub}
        style={common.input}
      />
      <TextInput
        aria-label={samples.people}
        value={name}
        onChangeText={setName}
        style={common.inputField}
      />
      <PillTabs
        tabs={[
          { key: 'chats', label: samples.messages },
          { key: 'people', label: samples.people },
        ]}
        active={tab}
        onChange={setTab}
      />
    </Section>
  );
}

function Pictures({ samples }: SectionProps) {
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <Section title={samples.pictures}>
      <View style={[common.card, styles.pictures]}>
        <SvgQrCode value="vorna" size={72} />
        <SvgQrCode value="vorna" size={120} logoUri={GROUP_AVATAR_DEFAULT} />
        <PointsCoin size={40} />
      </View>
    </Section>
  );
}

function Type({ samples }: SectionProps) {
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <Section title={samples.type}>
      <View style={[common.card, styles.type]}>
        <Text style={common.titleLg}>{samples.title}</Text>
        <Text style={common.titleMd}>{samples.emptyTitle}</Text>
        <Text style={common.amountText}>1,280.50</Text>
        <Text style={common.bodyText}>{samples.longText}</Text>
        <Text style={common.subText}>{samples.lastMessage}</Text>
        <Text style={common.linkText}>{samples.invite}</Text>
        <Text style={common.dangerText}>{samples.leaveText}</Text>
      </View>
    </Section>
  );
}

function Colours({ samples }: SectionProps) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <Section title={samples.colours}>
      <View style={[common.card, styles.wrap]}>
        {Object.entries(theme.v9).map(([role, color]) => (
          <View key={role} style={styles.swatch}>
            <View
              style={[styles.colour, { backgroundColor: color, borderColor: theme.v9.divider }]}
            />
            <Text numberOfLines={1} style={[common.subText, styles.role]}>
              {role}
            </Text>
          </View>
        ))}
      </View>
    </Section>
  );
}

const styles = StyleSheet.create({
  slider: { paddingHorizontal: 16 },
  section: { gap: 12, paddingTop: 12 },
  wrap: { flexDirection: 'row', flexWrap: 'wrap', gap: 12 },
  onAvatar: { position: 'absolute', top: -3, right: -5 },
  outlined: { borderWidth: 1, borderColor: v9LightColors.dividerSoft },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  grow: { flexGrow: 1 },
  centred: { alignSelf: 'center' },
  pictures: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  type: { gap: 8 },
  swatch: { width: 70, gap: 4 },
  colour: { height: 40, borderRadius: 8, borderWidth: 1 },
  role: { fontSize: typography.tiny.fontSize },
});
