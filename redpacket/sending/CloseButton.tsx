import { StyleSheet } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';

export function CloseButton({ onPress }: { onPress(): void }) {
  const t = useTexts();
  return (
    <Tappable aria-label={t('common.cancel')} onPress={onPress} style={styles.button}>
      <Icon name="close" size={24} />
    </Tappable>
  );
}

const styles = StyleSheet.create({
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
