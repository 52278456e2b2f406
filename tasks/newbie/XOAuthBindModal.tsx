import { StyleSheet, Text } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Sheet } from '@/foundation/ui/layers/Sheet';

interface XOAuthBindModalProps {
  visible: boolean;
  waiting: boolean;
  onConnect(): void;
  onClose(): void;
}

/** Opens X in the browser, and shows that the app waits for the result. */
export function XOAuthBindModal({ visible, waiting, onConnect, onClose }: XOAuthBindModalProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  return (
    <Sheet visible={visible} onClose={onClose} title={t('taskCenter.newbie.taskBindX')}>
      <Text style={[common.bodyText, styles.words]}>
        {t(waiting ? 'taskCenter.newbie.xBindWaiting' : 'taskCenter.newbie.xBindOAuthSubtitle')}
      </Text>
      <Button
        block
        label={t('taskCenter.newbie.xBindOAuthButton')}
        loading={waiting}
        onPress={onConnect}
      />
      <Button block kind="tonal" label={t('common.cancel')} onPress={onClose} />
    </Sheet>
  );
}

const styles = StyleSheet.create({ words: { textAlign: 'center', paddingVertical: 8 } });
