import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { useDeviceState } from '@/live/seated/stores/deviceState';
import {
  formatNetworkDelay,
  formatPacketLoss,
  type NetworkReading,
} from '@/live/seated/pages/liveFormats';

interface NetworkQualityPanelProps {
  visible: boolean;
  onClose(): void;
}

/** The quality of this phone's connection to the room. */
export function NetworkQualityPanel({ visible, onClose }: NetworkQualityPanelProps) {
  const t = useTexts();
  return (
    <Sheet visible={visible} onClose={onClose} title={t('seated.networkQualityPanel.title')}>
      <Figures />
    </Sheet>
  );
}

function Figures() {
  const t = useTexts();
  const { networkInfo } = useDeviceState();
  return (
    <View style={styles.figures}>
      <Figure
        reading={formatNetworkDelay(networkInfo?.delay)}
        label={t('seated.networkQualityPanel.delay')}
      />
      <Figure
        reading={formatPacketLoss(networkInfo?.downLoss)}
        label={t('seated.networkQualityPanel.downLoss')}
      />
      <Figure
        reading={formatPacketLoss(networkInfo?.upLoss)}
        label={t('seated.networkQualityPanel.upLoss')}
      />
    </View>
  );
}

function Figure({ reading: { text, isBad }, label }: { reading: NetworkReading; label: string }) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={styles.figure}>
      <Text style={[common.amountText, { color: isBad ? theme.v9.dangerText : theme.v9.income }]}>
        {text}
      </Text>
      <Text style={[common.subText, styles.label]}>{label}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  figures: { flexDirection: 'row', paddingVertical: 16 },
  figure: { flex: 1, alignItems: 'center', gap: 4 },
  label: { textAlign: 'center' },
});
