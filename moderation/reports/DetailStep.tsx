import { StyleSheet, Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { Tappable } from '@/foundation/ui/Tappable';
import { NoteLine } from '@/moderation/parts/NoteLine';
import { EvidenceImages } from '@/moderation/parts/EvidenceImages';
import { TextAreaWithCounter } from '@/moderation/parts/TextAreaWithCounter';
import {
  MAX_DETAIL_LENGTH,
  MAX_SCREENSHOTS,
  type ReportDraft,
  type ReportTarget,
} from './reportFlow';
import { TargetCard } from './TargetCard';

interface DetailStepProps {
  target: ReportTarget;
  draft: ReportDraft;
  onChange: (change: (draft: ReportDraft) => ReportDraft) => void;
  onBack: () => void;
  isSending: boolean;
  onSend: () => void;
}

export function DetailStep(props: DetailStepProps) {
  const { target, draft, onChange, onBack, isSending, onSend } = props;
  const { category, reason, detail, images } = draft;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const chosen = [
    category && t(`postReport.categories.${category}`),
    reason && t(`postReport.reasons.${reason.key}`),
  ];
  return (
    <Page
      title={t('postReport.detailTitle')}
      onBack={onBack}
      footer={<Button label={t('postReport.submit')} loading={isSending} onPress={onSend} />}
    >
      <TargetCard
        target={target}
        right={
          <Tappable onPress={onBack} disabled={isSending} style={styles.edit}>
            <Text style={common.linkText}>{t('postReport.edit')}</Text>
          </Tappable>
        }
      />
      <ListGroup>
        <ListRow
          title={t('postReport.selectedReason')}
          subtitle={chosen.filter(Boolean).join(' · ')}
          right={<Icon name="pencil-outline" size={18} color={theme.v9.brandDeep} />}
          disabled={isSending}
          onPress={onBack}
        />
      </ListGroup>
      <TextAreaWithCounter
        label={t('postReport.details')}
        placeholder={t('postReport.detailsPlaceholder')}
        most={MAX_DETAIL_LENGTH}
        value={detail}
        onChange={(text) => onChange((known) => ({ ...known, detail: text }))}
      />
      <EvidenceImages
        label={t('postReport.screenshots')}
        images={images}
        most={MAX_SCREENSHOTS}
        onChange={(change) => onChange((known) => ({ ...known, images: change(known.images) }))}
      />
      <NoteLine icon="shield-checkmark-outline" text={t('postReport.privacyNote')} />
      <NoteLine icon="repeat-outline" text={t('postReport.onceNote')} />
    </Page>
  );
}

const styles = StyleSheet.create({
  edit: { minHeight: 44, justifyContent: 'center' },
});
