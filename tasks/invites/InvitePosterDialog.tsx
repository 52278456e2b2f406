import { useRef, useState, type RefObject } from 'react';
import { StyleSheet, View } from 'react-native';
import { t as say, useTexts } from '@/foundation/i18n/texts';
import { SaveImageError, saveImageToAlbum, shareLocalImage } from '@/foundation/media/images';
import { Button } from '@/foundation/ui/Button';
import { Dialog } from '@/foundation/ui/layers/Dialog';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { toastFailure } from '@/foundation/ui/attempt';
import { useAction } from '@/foundation/ui/useAction';
import { captureView } from '@/platform/device/captureView';
import { InvitePosterCard, POSTER } from './InvitePosterCard';

interface InvitePosterDialogProps {
  visible: boolean;
  code: string;
  link: string;
  onClose(): void;
}

const SHARPNESS = 1.5;
const capturePoster = (poster: RefObject<View | null>) =>
  captureView(poster, {
    width: POSTER.width * SHARPNESS,
    height: POSTER.height * SHARPNESS,
    fileName: 'vorna-invite',
  });

async function savePosterToAlbum(poster: RefObject<View | null>): Promise<void> {
  await saveImageToAlbum(await capturePoster(poster));
  showToast({ type: 'success', text1: say('taskCenter.invite.posterSaved') });
}

async function sharePoster(poster: RefObject<View | null>): Promise<void> {
  const dialogTitle = say('taskCenter.invite.sharePosterImage');
  await shareLocalImage(await capturePoster(poster), { dialogTitle });
}

/** The invite poster, to be saved or shared. */
export function InvitePosterDialog({ visible, code, link, onClose }: InvitePosterDialogProps) {
  const t = useTexts();
  const poster = useRef<View>(null);
  const [isDrawn, setDrawn] = useState(false);
  const saving = useAction(
    savePosterToAlbum,
    toastFailure((error) => {
      const isRefused = error instanceof SaveImageError && error.code === 'permission_denied';
      return say(
        isRefused ? 'common.photoLibraryPermissionDenied' : 'taskCenter.invite.posterSaveFailed',
      );
    }),
  );
  const sharing = useAction(sharePoster, 'taskCenter.invite.posterShareFailed');
  const isBusy = saving.isRunning || sharing.isRunning;
  return (
    <Dialog visible={visible} isLocked={isBusy} onClose={onClose} style={styles.dialog}>
      <InvitePosterCard
        posterRef={poster}
        code={code}
        inviteLink={link}
        onDrawn={() => setDrawn(true)}
      />
      <View style={styles.actions}>
        <Button
          kind="outline"
          label={t('taskCenter.invite.savePoster')}
          disabled={!isDrawn || sharing.isRunning}
          loading={saving.isRunning}
          onPress={() => void saving.run(poster)}
          style={styles.action}
        />
        <Button
          label={t('taskCenter.invite.sharePosterImage')}
          disabled={!isDrawn || saving.isRunning}
          loading={sharing.isRunning}
          onPress={() => void sharing.run(poster)}
          style={styles.action}
        />
      </View>
    </Dialog>
  );
}

const styles = StyleSheet.create({
  dialog: { maxWidth: 340, padding: 0, backgroundColor: 'transparent', boxShadow: 'none' },
  actions: { flexDirection: 'row', gap: 12 },
  action: { flex: 1, paddingHorizontal: 8 },
});
