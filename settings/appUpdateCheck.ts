import { checkAppUpdate } from '@/foundation/api/appVersion';
import { getAppVersionMeta } from '@/foundation/config/appConfig';
import { t } from '@/foundation/i18n/texts';
import { safeOpenUrl } from '@/foundation/links/externalLinks';
import { deviceRecord, anyText } from '@/foundation/storage/storedRecord';
import { showThemedAlert } from '@/foundation/ui/alerts/alerts';
import { showToast } from '@/foundation/ui/toasts/toasts';

const lastCheck = deviceRecord('vorna_app_update_last_checked_at', anyText);
const AUTO_CHECK_INTERVAL_MS = 86_400_000;

async function shouldRunAutoUpdateCheck(now = Date.now()): Promise<boolean> {
  const last = Number(await lastCheck.read());
  return !(last > 0) || now - last >= AUTO_CHECK_INTERVAL_MS;
}

const markAutoUpdateCheckedNow = (): Promise<void> => lastCheck.write(String(Date.now()));

function openDownload(url: string): void {
  if (url) void safeOpenUrl(url);
  else showToast({ type: 'info', text1: t('settings.about.noDownloadUrl') });
}

/** Tells the user about a newer version. When there is none, only a manual check says so. */
export async function runCheckAppUpdate({
  manual,
}: {
  manual: boolean;
}): Promise<{ forceUpdate: boolean }> {
  const currentVersionCode = getAppVersionMeta().versionCode;
  const update = await checkAppUpdate({ platform: 'android', currentVersionCode });
  if (!update.hasUpdate) {
    if (manual) showToast({ type: 'info', text1: t('settings.about.upToDate') });
    return { forceUpdate: false };
  }
  const { version, changelog = '', downloadUrl = '', forceUpdate } = update;
  if (!version) throw new Error('The new version has no name');
  const now = {
    text: t('settings.about.updateNow'),
    onPress: () => openDownload(downloadUrl.trim()),
  };
  const later = { text: t('settings.about.updateLater'), style: 'cancel' as const };
  showThemedAlert({
    title: t('settings.about.newVersionTitle', {
      version: /^v/i.test(version) ? version : `V${version}`,
    }),
    message: changelog,
    cancelable: !forceUpdate,
    buttons: forceUpdate ? [now] : [later, now],
  });
  return { forceUpdate };
}

/**
 * Looks for a newer version once a day. Failed checks are repeated, and a required update is announced at every
 * start.
 */
export async function runAutoUpdateCheck(): Promise<void> {
  try {
    if (!(await shouldRunAutoUpdateCheck())) return;
    const { forceUpdate } = await runCheckAppUpdate({ manual: false });
    if (!forceUpdate) await markAutoUpdateCheckedNow();
  } catch (error) {
    console.warn('[AppUpdate] auto check failed:', error);
  }
}
