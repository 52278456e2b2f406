import { useTexts } from '@/foundation/i18n/texts';
import { openSupportMail } from '@/foundation/links/supportMail';
import { Button } from '@/foundation/ui/Button';
import { AppealPage } from '@/moderation/parts/AppealPage';
import { StatusCard } from '@/moderation/parts/StatusCard';

/** When reports are refused, and for how long. */
export function ReportRestrictedScreen() {
  const t = useTexts();
  return (
    <AppealPage
      title={t('support.restricted')}
      footer={
        <Button
          kind="tonal"
          label={t('support.title')}
          onPress={() => void openSupportMail('support.mailSubject')}
        />
      }
    >
      <StatusCard
        tone="amber"
        icon="time-outline"
        title={t('support.restrictedTitle')}
        body={t('support.restrictedAnswer')}
      />
    </AppealPage>
  );
}
