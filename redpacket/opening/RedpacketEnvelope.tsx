import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import seal from '@/assets/redpacket/seal.svg';
import { redpacketQuery } from '@/foundation/api/redpackets';
import { useStore } from '@/foundation/flow/store';
import { delay } from '@/foundation/flow/withTimeout';
import { useTexts } from '@/foundation/i18n/texts';
import { navigationRef } from '@/foundation/navigation/navigationRef';
import { queryClient } from '@/foundation/query/queryClient';
import { useAuth } from '@/foundation/session/AuthProvider';
import { fixed, shadow, type } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Dialog } from '@/foundation/ui/layers/Dialog';
import { SystemImAvatar } from '@/foundation/ui/people/Avatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { AddWalletSheet } from '@/wallet/screens/adding/AddWalletSheet';
import { useActiveWallet } from '@/wallet/screens/useActiveWallet';
import { successFeedback } from '@/platform/device/haptics';
import { redpacketCardQuery } from '../cards/cardQuery';
import { mayViewDetails } from '../details/detailRules';
import { SenderLine } from '../details/SenderLine';
import { coverTextOf } from '../rules/coverText';
import { redpacketErrorText } from '../rules/errorText';
import { claimOf, idsOf } from '../rules/people';
import { envelopeColors } from '../rules/redpacketColors';
import { EnvelopePaper } from './EnvelopePaper';
import { envelopeView } from './envelopeView';
import { OpenButton, TURN_MS } from './OpenButton';
import { closeRedpacket, openedRedpacket } from './openedRedpacket';
import { Prize } from './Prize';
import { takeShare, type Share } from './takeShare';

/** Long enough to be glad about the amount. */
const JOY_MS = 1400;

function showDetails(redpacketId: string) {
  closeRedpacket();
  navigationRef.navigate('ChatOverlay', { screen: 'RedpacketDetail', params: { redpacketId } });
}

/** Lies over every screen while somebody opens a red packet. */
export function RedpacketEnvelope() {
  const t = useTexts();
  const opened = useStore(openedRedpacket);
  // Whoever signs in next is not shown what this session looked at.
  useEffect(() => closeRedpacket, []);
  return (
    <Dialog visible={opened !== null} onClose={closeRedpacket} style={styles.place}>
      {opened && <Envelope key={opened.card.redpacketId} {...opened} />}
      <Tappable aria-label={t('common.cancel')} onPress={closeRedpacket} style={styles.close}>
        <Icon name="close" size={24} color={fixed.white} />
      </Tappable>
    </Dialog>
  );
}

type EnvelopeProps = NonNullable<ReturnType<typeof openedRedpacket.get>>;

function Envelope({ card, senderName, senderAvatar }: EnvelopeProps) {
  const { redpacketId } = card;
  const t = useTexts();
  const ids = idsOf(useAuth().auth);
  const wallet = useActiveWallet()?.walletAddress;
  const query = useQuery({
    ...redpacketQuery(redpacketId),
    staleTime: 0,
    // The card knows nearly all of it: nobody waits to open it.
    placeholderData: () =>
      queryClient.getQueryData(redpacketCardQuery(redpacketId).queryKey) ?? undefined,
  });
  const { data: packet, error } = query;
  const [point, setPoint] = useState(246);
  const size = useSharedValue(0.8);
  useEffect(() => {
    size.set(withTiming(1, { duration: 280, easing: Easing.out(Easing.back(1.4)) }));
  }, [size]);
  const arriving = useAnimatedStyle(() => ({ transform: [{ scale: size.get() }] }));
  const [opening, setOpening] = useState<'running' | 'failed' | 'forbidden' | 'noWallet' | null>(
    null,
  );
  const [isAddingWallet, setAddingWallet] = useState(false);
  const [share, setShare] = useState<Share | null>(null);

  const mine = claimOf(packet, ids)?.status;
  const isTaken = !opening && !share && mine !== undefined && mine !== 'failed';
  const hasFailed = opening === 'failed' || mine === 'failed';
  useEffect(() => {
    if (isTaken) showDetails(redpacketId);
  }, [isTaken, redpacketId]);
  const status = packet?.status;
  useEffect(() => {
    const { queryKey } = redpacketCardQuery(redpacketId);
    // On a phone whose clock is wrong, the card learns only here that it has expired.
    if (status && queryClient.getQueryData(queryKey)?.status !== status) {
      void queryClient.invalidateQueries({ queryKey });
    }
  }, [status, redpacketId]);
  useEffect(() => {
    if (!share) return;
    const timer = setTimeout(() => showDetails(redpacketId), JOY_MS);
    return () => clearTimeout(timer);
  }, [share, redpacketId]);

  const open = async () => {
    setOpening('running');
    // The seal makes a whole turn, however quick the answer.
    const turned = delay(TURN_MS);
    const taken = await takeShare(redpacketId, wallet);
    if (typeof taken === 'string') return setOpening(taken);
    await turned;
    successFeedback();
    setOpening(null);
    setShare(taken);
  };
  const name = packet?.creatorNickname || senderName || t('assets.redpacket.exclusiveSomebody');
  const view = packet && envelopeView(packet, ids, t);
  // Such as to whoever has left the group: another try would end the same way.
  const isForbidden = opening === 'forbidden';
  const isOpening = opening === 'running';
  const canOpen = view?.canOpen && !isForbidden;
  const isWaiting = (!packet && query.isFetching) || isTaken;
  const isUnread = !packet && !isWaiting;
  const needsWallet = opening === 'noWallet' && !wallet;
  const failure =
    isUnread && error
      ? redpacketErrorText(error, 'read')
      : needsWallet
        ? t('assets.redpacket.claimNeedsWallet')
        : isForbidden
          ? t('assets.redpacket.errorForbidden')
          : hasFailed && canOpen && t('assets.redpacket.claimFailed');
  const isEmpty = packet?.status === 'completed' && !canOpen && !isOpening;
  const hasLink =
    packet && !canOpen && !isOpening && !isForbidden && !isWaiting && mayViewDetails(packet, ids);
  const paid = share?.isPaid ? 'claimedSavedToWallet' : 'claimSettlingHint';
  const deed = share ? paid : isOpening ? 'claimPending' : null;
  const line = deed ? t(`assets.redpacket.${deed}`) : failure || view?.line;
  return (
    <Animated.View style={[styles.panel, arriving]}>
      <EnvelopePaper point={point} isOpen={share !== null || isEmpty} hasLetter={share !== null} />
      <SystemImAvatar uri={senderAvatar} name={name} size={52} />
      <SenderLine
        text="assets.redpacket.senderPacketTitleVerbose"
        name={name}
        style={styles.sender}
      />
      <View style={styles.wish}>
        <Text numberOfLines={2} style={styles.cover}>
          {coverTextOf(card.coverText, t)}
        </Text>
      </View>
      <View
        onLayout={({ nativeEvent: { layout } }) => setPoint(layout.y + layout.height / 2)}
        style={styles.action}
      >
        {share ? (
          <Prize {...share} />
        ) : canOpen || isWaiting || isUnread || isOpening ? (
          <OpenButton
            label={t(hasFailed || isUnread ? 'loading.retry' : 'assets.redpacket.claimOpen')}
            isWaiting={isWaiting}
            isOpening={isOpening}
            onPress={() => void (isUnread ? query.refetch() : open())}
          />
        ) : isEmpty ? null : (
          <Image
            aria-hidden
            source={seal}
            style={[styles.seal, packet?.status !== 'funded' && styles.over]}
          />
        )}
      </View>
      <Text aria-live="polite" numberOfLines={3} style={styles.line}>
        {line}
      </Text>
      {needsWallet && (
        <Link label={t('wallet.importWallet')} onPress={() => setAddingWallet(true)} />
      )}
      {hasLink ? (
        <Link label={t('assets.redpacket.detailTitle')} onPress={() => showDetails(redpacketId)} />
      ) : null}
      <AddWalletSheet visible={isAddingWallet} onClose={() => setAddingWallet(false)} />
    </Animated.View>
  );
}

function Link({ label, onPress }: { label: string; onPress(): void }) {
  return (
    <Tappable onPress={onPress} style={styles.link}>
      <Text style={styles.linkText}>{label}</Text>
      <Icon name="chevron-forward" size={16} color={envelopeColors.text} />
    </Tappable>
  );
}

const styles = StyleSheet.create({
  place: {
    maxWidth: 320,
    padding: 0,
    gap: 20,
    alignItems: 'center',
    backgroundColor: 'transparent',
    boxShadow: 'none',
  },
  panel: {
    alignSelf: 'stretch',
    minHeight: 420,
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 20,
    paddingTop: 32,
    paddingBottom: 20,
    borderRadius: 24,
    boxShadow: shadow.high,
  },
  sender: { marginTop: 4, color: envelopeColors.textSub, ...type.base },
  wish: { minHeight: 60, justifyContent: 'center' },
  cover: {
    color: envelopeColors.text,
    ...type.headline,
    lineHeight: 30,
    fontWeight: '600',
    textAlign: 'center',
  },
  action: { height: 110, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
  seal: { width: 86, height: 86 },
  // Nothing is left in it.
  over: { opacity: 0.5 },
  line: { color: envelopeColors.textSub, ...type.base, textAlign: 'center' },
  link: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 2 },
  linkText: { color: envelopeColors.text, ...type.base, fontWeight: '600' },
  close: {
    width: 44,
    height: 44,
    borderRadius: 22,
    borderWidth: 1.5,
    borderColor: fixed.white,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
