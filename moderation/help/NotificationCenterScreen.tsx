import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { timeZone } from '@/foundation/time/present';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { RecordList } from '@/moderation/appeals/RecordList';
import { recordRows } from '@/moderation/appeals/violationRecords';
import { useViolationRecords } from '@/moderation/appeals/useViolationRecords';
import { AppealPage } from '@/moderation/parts/AppealPage';

/** The notices about the user's penalties and appeals. */
export function NotificationCenterScreen() {
  const t = useTexts();
  const zone = useStore(timeZone);
  const records = useViolationRecords();
  return (
    <AppealPage title={t('noticeCenter.title')}>
      <Loaded query={records} failed="appeal.loadFailed">
        {({ eligible, appeals }) => <RecordList rows={recordRows(eligible, appeals, t, zone)} />}
      </Loaded>
    </AppealPage>
  );
}
