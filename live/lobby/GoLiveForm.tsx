import { Image } from 'expo-image';
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Switch, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Chevron } from '@/foundation/ui/Chevron';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup } from '@/foundation/ui/ListRow';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { ScreenHeader } from '@/foundation/ui/page/ScreenHeader';
import { Tappable } from '@/foundation/ui/Tappable';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';
import { TitleRow } from './TitleRow';
import type { useLiveCover } from './useLiveCover';

const LONGEST_TITLE = 30;

export interface LiveForm {
  title: string;
  recordEnabled: boolean;
}

interface GoLiveFormProps {
  form: LiveForm;
  onChange(form: LiveForm): void;
  cover: ReturnType<typeof useLiveCover>;
  /** The camera, as others will see it. */
  preview: ReactNode;
  onBack(): void;
  onStart(): void;
}

/** The form for a new live: its title, cover and recording. */
export function GoLiveForm(props: GoLiveFormProps) {
  const { form, onChange, cover, preview, onBack, onStart } = props;
  const t = useTexts();
  const { theme } = useAppTheme();
  const { v9, colors } = theme;
  const common = commonStylesFor(theme);
  const { bottom } = useAppSafeAreaInsets();
  const thumb = colors.textOnSolidPrimary;
  // The browser's switch colours its thumb by itself when it is on.
  const inBrowser = { activeThumbColor: thumb };
  return (
    <View style={common.page}>
      <ScreenHeader
        title={t('live.lobby.goLive')}
        onBack={onBack}
        backgroundColor={v9.bgPage}
        bordered={false}
      />
      <KeyboardAvoider spare={bottom}>
        <ScrollView
          contentContainerStyle={common.body}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
        >
          <View style={styles.preview}>{preview}</View>
          <ListGroup>
            <TitleRow
              title={form.title}
              longest={LONGEST_TITLE}
              placeholder={t('live.anchor.titlePlaceholder')}
              onChange={(title) => onChange({ ...form, title })}
            />
            <CoverRow cover={cover} />
            <View style={[common.row, styles.row]}>
              <View style={styles.texts}>
                <Text style={common.rowTitle}>{t('live.anchor.record')}</Text>
                <Text numberOfLines={2} style={common.subText}>
                  {t('live.anchor.recordHint')}
                </Text>
              </View>
              <Switch
                aria-label={t('live.anchor.record')}
                value={form.recordEnabled}
                onValueChange={(recordEnabled) => onChange({ ...form, recordEnabled })}
                trackColor={{ true: v9.brand, false: v9.textSub }}
                thumbColor={thumb}
                {...inBrowser}
              />
            </View>
          </ListGroup>
        </ScrollView>
        <View style={[styles.footer, { paddingBottom: bottom + 12 }]}>
          <Button
            block
            icon="radio-outline"
            // Starting now would lose the cover.
            disabled={cover.isUploading}
            label={t('live.anchor.start')}
            onPress={onStart}
          />
        </View>
      </KeyboardAvoider>
    </View>
  );
}

function CoverRow({
  cover: { cover, isUploading, pickLiveCover, clearLiveCover },
}: Pick<GoLiveFormProps, 'cover'>) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const state = isUploading ? 'uploading' : cover.url ? 'selected' : 'defaultCover';
  return (
    <View style={[common.row, styles.row]}>
      <Tappable
        feedback="highlight"
        disabled={isUploading}
        onPress={pickLiveCover}
        style={styles.pick}
      >
        <Text style={common.rowTitle}>{t('live.anchor.cover')}</Text>
        <View style={styles.texts} />
        {cover.preview && <Image source={cover.preview} contentFit="cover" style={styles.cover} />}
        <Text style={common.rowValue}>{t(`live.anchor.${state}`)}</Text>
      </Tappable>
      {cover.preview ? (
        <Tappable
          aria-label={t('live.anchor.clearCover')}
          disabled={isUploading}
          onPress={clearLiveCover}
        >
          <Icon name="close-circle" size={18} color={theme.v9.textSub} />
        </Tappable>
      ) : (
        <Chevron />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  preview: { height: 330, borderRadius: 20, overflow: 'hidden' },
  row: { minHeight: 56, paddingVertical: 6 },
  texts: { flex: 1 },
  pick: { flex: 1, minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 10 },
  cover: { width: 30, height: 40, borderRadius: 6 },
  footer: { paddingHorizontal: 16, paddingTop: 8 },
});
