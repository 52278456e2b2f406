import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { kaitoLinkQuery } from '@/foundation/api/taskCenter/kaito';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { Dialog } from '@/foundation/ui/layers/Dialog';
import { Tappable } from '@/foundation/ui/Tappable';
import { copyText } from '@/foundation/ui/toasts/copyText';
import { formatMinutesAndSeconds } from '@/tasks/parts/times';
import { useKaitoConnectCode } from './useKaitoConnectCode';

type KaitoConnectCode = ReturnType<typeof useKaitoConnectCode>;

/** Links the account with Kaito: a code from here is pasted there. `pulls` counts how often the page was pulled. */
export function KaitoCard({ pulls }: { pulls: number }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const kaito = useKaitoConnectCode(pulls);
  const [isOpen, setOpen] = useState(false);
  const openKaitoConnect = () => {
    setOpen(true);
    if (!kaito.isValid) void kaito.mint();
  };
  const copy = async () => {
    const code = kaito.isValid ? kaito.code : await kaito.mint();
    copyText(code, t('taskCenter.kaito.copied'));
  };
  return (
    <View style={[common.card, styles.card]}>
      <View style={styles.head}>
        <View style={[styles.mark, { backgroundColor: theme.v9.iconTileBg }]}>
          <Text style={common.btnTonalText}>K</Text>
        </View>
        <Text role="heading" style={[common.sectionTitle, styles.title]}>
          {t('taskCenter.kaito.inviteCardTitle')}
        </Text>
        <Tappable onPress={openKaitoConnect} style={styles.entry}>
          <Text style={common.linkText}>{t('taskCenter.kaito.connectEntry')}</Text>
        </Tappable>
      </View>
      <Text style={common.subText}>{t('taskCenter.kaito.inviteCardDesc')}</Text>
      <Tappable
        aria-label={t('taskCenter.kaito.copy')}
        disabled={kaito.isMinting && !kaito.isValid}
        onPress={() => void copy()}
        style={[common.inputField, styles.code]}
      >
        <Code kaito={kaito} style={common.rowTitleMedium} />
        <Icon name="copy-outline" size={20} />
      </Tappable>
      <KaitoLinkStatus kaito={kaito} />
      <KaitoConnectModal visible={isOpen} kaito={kaito} onClose={() => setOpen(false)} />
    </View>
  );
}

function Code({ kaito, style }: { kaito: KaitoConnectCode; style: object }) {
  const { v9 } = useAppTheme().theme;
  if (kaito.isMinting && !kaito.code) {
    return <ActivityIndicator size="small" color={v9.brandDeep} />;
  }
  return <Text style={style}>{kaito.code ?? '—'}</Text>;
}

interface StatusProps {
  kaito: KaitoConnectCode;
  /** Also tells how long the code of a linked account lasts. */
  isWhole?: boolean;
}

function KaitoLinkStatus({ kaito, isWhole = false }: StatusProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { data: link } = useQuery(kaitoLinkQuery());
  const isLinked = link?.linked === true;
  return (
    <>
      {isLinked && (
        <Text style={[common.subText, { color: theme.v9.income }]}>
          {t('taskCenter.kaito.linked')}
        </Text>
      )}
      {kaito.secondsLeft !== undefined && (isWhole || !isLinked) && (
        <Text style={common.subText}>
          {kaito.secondsLeft > 0
            ? t('taskCenter.kaito.expiresIn', { time: formatMinutesAndSeconds(kaito.secondsLeft) })
            : t('taskCenter.kaito.expired')}
        </Text>
      )}
    </>
  );
}

interface KaitoConnectModalProps {
  visible: boolean;
  kaito: KaitoConnectCode;
  onClose(): void;
}

function KaitoConnectModal({ visible, kaito, onClose }: KaitoConnectModalProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <Dialog visible={visible} onClose={onClose}>
      <Text role="heading" style={[common.titleMd, styles.centred]}>
        {t('taskCenter.kaito.title')}
      </Text>
      <Text style={[common.bodyText, styles.centred]}>{t('taskCenter.kaito.subtitle')}</Text>
      <View style={[styles.large, { backgroundColor: theme.v9.bgField }]}>
        <Code kaito={kaito} style={[common.titleLg, styles.letters]} />
      </View>
      <View style={styles.status}>
        <KaitoLinkStatus isWhole kaito={kaito} />
      </View>
      <Button
        block
        label={t('taskCenter.kaito.copy')}
        disabled={!kaito.code}
        onPress={() => copyText(kaito.code, t('taskCenter.kaito.copied'))}
      />
      <Button
        block
        kind="tonal"
        label={t('taskCenter.kaito.refresh')}
        loading={kaito.isMinting}
        onPress={() => void kaito.mint()}
      />
      <Button block kind="outline" label={t('common.close')} onPress={onClose} />
    </Dialog>
  );
}

const styles = StyleSheet.create({
  card: { gap: 8 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  mark: { width: 32, height: 32, borderRadius: 16, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1 },
  entry: { minHeight: 32, justifyContent: 'center' },
  code: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  centred: { textAlign: 'center' },
  large: { minHeight: 72, alignItems: 'center', justifyContent: 'center', borderRadius: 14 },
  letters: { letterSpacing: 4 },
  status: { alignItems: 'center' },
});
