import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import closed from '@/assets/redpacket/closed.svg';
import { claimRedpacket, redpacketQuery } from '@/foundation/api/redpackets';
import { useStore } from '@/foundation/flow/store';
import { useTexts } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { queryClient } from '@/foundation/query/queryClient';
import { useAuth } from '@/foundation/session/AuthProvider';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Dialog } from '@/foundation/ui/layers/Dialog';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useActiveWallet } from '@/wallet/screens/useActiveWallet';
import { coverTextOf } from '../rules/coverText';
import { redpacketErrorText } from '../rules/errorText';
import { claimOf, idsOf, roleIn } from '../rules/people';
import { closeRedpacket, openedRedpacket } from './openedRedpacket';

function showDetails(redpacketId: string) {
  closeRedpacket();
  navigationRef.navigate('ChatOverlay', { screen: 'RedpacketDetail', params: { redpacketId } });
}

/** True when there is a share of mine in it now. */
async function claim(redpacketId: string, wallet: string | undefined): Promise<boolean> {
  let isMine = true;
  try {
    await claimRedpacket(redpacketId, wallet);
  } catch (error) {
    isMine = false;
    showToast({ type: 'error', text1: redpacketErrorText(error, 'claim') });
  }
  void queryClient.invalidateQueries({ queryKey: ['wallet'] });
  // The page behind it begins with what the claim has changed.
  await queryClient.invalidateQueries(redpacketQuery(redpacketId)).catch(() => undefined);
  return isMine;
}

/** Lies over every screen while somebody opens a red packet. */
export function RedpacketEnvelope() {
  const opened = useStore(openedRedpacket);
  return (
    <Dialog visible={opened !== null} onClose={closeRedpacket} style={styles.card}>
      {opened && <Envelope key={opened.card.redpacketId} {...opened} />}
    </Dialog>
  );
}

type EnvelopeProps = NonNullable<ReturnType<typeof openedRedpacket.get>>;

function Envelope({ card, senderName }: EnvelopeProps) {
  const { redpacketId } = card;
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const ids = idsOf(useAuth().auth);
  const wallet = useActiveWallet()?.walletAddress;
  const { data: packet, isPending } = useQuery({ ...redpacketQuery(redpacketId), staleTime: 0 });
  const [isClaiming, setClaiming] = useState(false);
  const isMine = packet && roleIn(packet, ids) === 'sender';
  const isOpen = packet?.status === 'funded' && !claimOf(packet, ids) && !isMine;
  const open = async () => {
    setClaiming(true);
    const isTaken = await claim(redpacketId, wallet);
    // Whoever has closed it meanwhile is not taken anywhere.
    if (openedRedpacket.get()?.card.redpacketId !== redpacketId) return;
    setClaiming(false);
    if (isTaken) showDetails(redpacketId);
  };
  const name = packet?.creatorNickname || senderName;
  return (
    <>
      <Image aria-hidden source={closed} style={styles.picture} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={common.subText}>
          {t('assets.redpacket.senderPacketTitleVerbose', { name })}
        </Text>
        <Text style={[common.titleMd, styles.cover]}>{coverTextOf(card.coverText, t)}</Text>
        {packet && !isOpen && !isClaiming ? (
          <Text style={common.subText}>
            {t(isMine ? 'assets.redpacket.senderViewHint' : 'assets.redpacket.errorGone')}
          </Text>
        ) : null}
      </View>
      {(isOpen || isPending || isClaiming) && (
        <Button
          kind="danger"
          block
          label={t('assets.redpacket.open')}
          loading={isPending || isClaiming}
          onPress={() => void open()}
        />
      )}
      <Button
        kind="tonal"
        block
        label={t('assets.redpacket.viewDetail')}
        onPress={() => showDetails(redpacketId)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  card: { maxWidth: 320, alignItems: 'center' },
  picture: { width: 144, height: 180 },
  texts: { alignItems: 'center', gap: 4 },
  cover: { textAlign: 'center' },
});
