import { StyleSheet, Text, View } from 'react-native';
import type { TaskCenterCommunityGuide } from '@/foundation/api/taskCenter/newbie';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { fixedColors } from '@/foundation/theme/tokens';
import { Button } from '@/foundation/ui/Button';
import { Dialog } from '@/foundation/ui/layers/Dialog';
import { SvgQrCode } from '@/foundation/ui/SvgQrCode';

interface NewbieCommunityGuideModalProps {
  visible: boolean;
  guide: TaskCenterCommunityGuide | undefined;
  onJoin(): void;
  onClose(): void;
}

/** Shows the community's group, to join at once or to scan from another phone. */
export function NewbieCommunityGuideModal(props: NewbieCommunityGuideModalProps) {
  const { visible, guide, onJoin, onClose } = props;
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const [id = '', ...others] = guide?.groupIds ?? [];
  return (
    <Dialog visible={visible} onClose={onClose}>
      <Text role="heading" style={[common.titleMd, styles.centred]}>
        {guide?.title.trim() || t('taskCenter.newbie.communityModalTitle')}
      </Text>
      <Text style={[common.bodyText, styles.centred]}>
        {guide?.hint.trim() || t('taskCenter.newbie.communityModalSub')}
      </Text>
      <View style={styles.code}>
        <SvgQrCode value={guide?.joinUrl.trim() || id} size={160} />
      </View>
      <Text style={[common.subText, styles.centred]}>
        {t('taskCenter.newbie.communityGroupId', { id })}
        {others.length > 0 &&
          `\n${t('taskCenter.newbie.communityOtherGroups', { ids: others.join(' / ') })}`}
      </Text>
      <Button block label={t('taskCenter.newbie.communityModalJoin')} onPress={onJoin} />
      <Button block kind="tonal" label={t('common.cancel')} onPress={onClose} />
    </Dialog>
  );
}

const styles = StyleSheet.create({
  centred: { textAlign: 'center' },
  code: { alignSelf: 'center', padding: 10, borderRadius: 12, backgroundColor: fixedColors.white },
});
