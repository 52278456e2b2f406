/*
 * Gathers what a new live needs and passes it on, while the settings themselves stay with the
 * caller. Each row reports one changed part, which is merged into the current settings and sent up
 * whole. Mounting the form also opens the camera and microphone, and the preview above the rows is
 * handed in ready made. The footer with the start button stands outside the scrolled part, so it
 * stays in view however long the form is.
 */
import { useRef, type ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { ListGroup } from '@/foundation/ui/ListRow';
import { OptionRow } from '@/foundation/ui/OptionRow';
import { useAppSafeAreaInsets } from '@/foundation/ui/page/safeArea';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { KeyboardAvoider } from '@/platform/device/KeyboardAvoider';
import { TitleRow } from '@/live/lobby/TitleRow';
import { AccessCodeCard } from './AccessCodeCard';
import { CoverRow } from './CoverRow';
import { isTitleTooLong, type LiveSettings } from './liveSettings';
import { PreviewTools } from './PreviewTools';
import { usePreviewDevices } from './usePreviewDevices';

export interface BeforeLiveContentProps {
  settings: LiveSettings;
  /**
   * Gets the complete settings with the change already in them, so the caller can replace its own.
   */
  onChange(settings: LiveSettings): void;
  /** The camera, as others will see it. */
  preview: ReactNode;
  isStarting: boolean;
  onStartLive(): void;
}

/**
 * This limit goes to TitleRow and is separate from the one in isTitleTooLong, which counts bytes.
 * Both are needed: 34 Chinese characters are below 50 but take 102 bytes in UTF-8, more than the
 * 100 allowed.
 */
const LONGEST_TITLE = 50;

/** The form for a new live below the page's header: its title, cover and access. */
export function BeforeLiveContent(props: BeforeLiveContentProps) {
  const { settings, onChange, preview, isStarting, onStartLive } = props;
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const { bottom } = useAppSafeAreaInsets();
  // The part is laid over the settings of the current render. Two calls in a row from one event
  // would both start from the same settings, and the second would undo the first. Fields that
  // change together therefore go into one call, as isPrivate and accessCode do below.
  const change = (part: Partial<LiveSettings>) => onChange({ ...settings, ...part });
  const form = useRef<ScrollView>(null);
  usePreviewDevices();
  return (
    <KeyboardAvoider spare={bottom}>
      <ScrollView
        ref={form}
        // On low pages the access code would appear out of sight.
        onContentSizeChange={() => settings.isPrivate && form.current?.scrollToEnd()}
        contentContainerStyle={common.body}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
      >
        <View style={styles.preview}>
          {preview}
          <PreviewTools />
        </View>
        <ListGroup>
          <TitleRow
            title={settings.title}
            longest={LONGEST_TITLE}
            placeholder={t('seated.beforeLive.roomNamePlaceholder')}
            onChange={(title) => {
              // A title that is too long isn't passed on, so the settings keep the last one that
              // fitted.
              if (isTitleTooLong(title)) showToast({ text1: t('seated.barrage.tooLong') });
              else change({ title });
            }}
          />
          <CoverRow url={settings.coverURL} onChoose={(coverURL) => change({ coverURL })} />
          <OptionRow
            title={t('seated.beforeLive.liveType')}
            options={{ public: 'seated.beforeLive.public', private: 'seated.beforeLive.private' }}
            value={settings.isPrivate ? 'private' : 'public'}
            onChoose={(type) =>
              // A public room needs no code.
              change(
                type === 'private' ? { isPrivate: true } : { isPrivate: false, accessCode: '' },
              )
            }
          />
        </ListGroup>
        {settings.isPrivate && (
          <AccessCodeCard
            code={settings.accessCode}
            onChange={(accessCode) => change({ accessCode })}
          />
        )}
      </ScrollView>
      <View style={[styles.footer, { paddingBottom: bottom + 12 }]}>
        <Button
          block
          icon="radio-outline"
          label={t('seated.beforeLive.startLive')}
          loading={isStarting}
          onPress={onStartLive}
        />
        <Text style={[common.subText, styles.notice]}>
          {t('seated.beforeLive.communityNotice')}
        </Text>
      </View>
    </KeyboardAvoider>
  );
}

const styles = StyleSheet.create({
  preview: { height: 330, borderRadius: 20, overflow: 'hidden' },
  footer: { paddingHorizontal: 16, paddingTop: 8, gap: 8 },
  notice: { textAlign: 'center' },
});
