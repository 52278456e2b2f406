import { StyleSheet, Text, View } from 'react-native';
import type { UgcReportResult } from '@/foundation/api/reports';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { Page } from '@/foundation/ui/page/Page';
import { Tappable } from '@/foundation/ui/Tappable';
import { NoteLine } from '@/moderation/parts/NoteLine';
import type { ReportTarget } from './reportFlow';

interface SuccessStepProps {
  sent: UgcReportResult;
  targetType: ReportTarget['targetType'];
  onDone: () => void;
}

const SAID = {
  post: { title: 'postReport.alreadyReported', body: 'postReport.postUnderReview' },
  user: { title: 'postReport.alreadyReportedUser', body: 'postReport.userUnderReview' },
} as const;
const NEW = { title: 'postReport.successTitle', body: 'postReport.willReview' } as const;

export function SuccessStep({ sent, targetType, onDone }: SuccessStepProps) {
  const t = useTexts();
  const { v9, colors } = useAppTheme().theme;
  const common = commonStylesFor(useAppTheme().theme);
  const said = sent.deduped ? SAID[targetType] : NEW;
  return (
    <Page
      title={t('postReport.successTitle')}
      isRoot
      right={
        <Tappable aria-label={t('common.close')} onPress={onDone} style={styles.close}>
          <Icon name="close" size={24} color={colors.textPrimary} />
        </Tappable>
      }
      footer={<Button icon="checkmark" label={t('postReport.done')} onPress={onDone} />}
    >
      <View style={styles.outcome}>
        <View style={[styles.badge, { backgroundColor: sent.deduped ? v9.textSub : v9.brand }]}>
          <Icon
            name={sent.deduped ? 'checkmark' : 'checkmark-done'}
            size={32}
            color={sent.deduped ? v9.bgCard : colors.textOnSolidPrimary}
          />
        </View>
        <Text role="heading" style={common.titleMd}>
          {t(said.title)}
        </Text>
        <Text style={[common.emptySubtitle]}>{t(said.body)}</Text>
      </View>
      <View style={[common.card, styles.number]}>
        <Text style={common.subText}>{t('postReport.number')}</Text>
        <Text selectable style={common.rowTitleMedium}>{`#${sent.id}`}</Text>
      </View>
      {targetType === 'post' && (
        <NoteLine icon="eye-off-outline" text={t('postReport.hiddenNote')} />
      )}
      <NoteLine icon="mail-outline" text={t('postReport.resultNote')} />
      <NoteLine icon="shield-checkmark-outline" text={t('postReport.anonymousNote')} />
    </Page>
  );
}

const styles = StyleSheet.create({
  close: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  outcome: { alignItems: 'center', gap: 8, paddingVertical: 24 },
  badge: {
    width: 64,
    height: 64,
    borderRadius: 32,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 8,
  },
  number: { alignItems: 'center', gap: 4 },
});
