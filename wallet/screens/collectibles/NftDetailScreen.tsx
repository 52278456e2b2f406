import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { getNftDisplayImage, nftDetailQuery, type NftDetail } from '@/foundation/api/nfts';
import { useTexts } from '@/foundation/i18n/texts';
import { safeOpenUrl } from '@/foundation/links/externalLinks';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { ListGroup } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { VideoSurface } from '@/platform/media/VideoSurface';
import { formatWalletAddress } from '@/wallet/core/assets/format';
import { Fact } from '@/wallet/screens/Fact';
import { Loaded } from '@/foundation/ui/page/Loaded';

/** The page of an NFT: its picture, description and place on the chain. */
export function NftDetailScreen({ route }: ScreenProps<'NftDetail'>) {
  const { chainId, tokenId, contractAddress } = route.params;
  const chainLabel = route.params.chainLabel ?? `Chain ${chainId}`;
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const query = useQuery(nftDetailQuery(route.params));
  const title = query.data?.name ?? `#${tokenId}`;
  return (
    <Page title={title}>
      <Loaded query={query} failed="assets.loadFailed">
        {(nft) => (
          <>
            <Media nft={nft} />
            <View style={[common.card, styles.card]}>
              <Text style={common.titleMd}>{title}</Text>
              {nft.collection?.name ? (
                <Text style={common.bodyText}>{nft.collection.name}</Text>
              ) : null}
              <Text style={[common.subText, styles.badge, { backgroundColor: theme.v9.bgPage }]}>
                {chainLabel}
              </Text>
              <Text style={common.subText}>
                {t('assets.nftTokenId')} {tokenId}
              </Text>
            </View>
            {nft.collection?.description ? (
              <View style={[common.card, styles.card]}>
                <Text style={common.sectionTitle}>{t('assets.nftDescription')}</Text>
                <Text style={common.bodyText}>{nft.collection.description}</Text>
              </View>
            ) : null}
            {nft.attributes.length > 0 && <Traits traits={nft.attributes} />}
            <Text style={common.sectionTitle}>{t('assets.nftOnChainInfo')}</Text>
            <ListGroup>
              <Fact
                name={t('assets.nftOwner')}
                value={nft.ownerAddress ?? '—'}
                short={nft.ownerAddress ? formatWalletAddress(nft.ownerAddress) : undefined}
              />
              <Fact name={t('assets.nftContract')} value={nft.contractAddress ?? contractAddress} />
            </ListGroup>
            <Links nft={nft} />
          </>
        )}
      </Loaded>
    </Page>
  );
}

function Media({ nft }: { nft: NftDetail }) {
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const picture = getNftDisplayImage(nft);
  // Some NFTs name a page or a 3D model as their animation, which would hide the picture.
  const [isFilm, setFilm] = useState(true);
  return (
    <View style={[common.cardFlat, styles.media]}>
      {picture ? (
        <Image source={picture} style={StyleSheet.absoluteFill} />
      ) : (
        <Text style={common.subText}>NFT</Text>
      )}
      {isFilm && nft.animationUrl && (
        <VideoSurface
          isAnimation
          isPaused={false}
          uri={nft.animationUrl}
          onError={() => setFilm(false)}
        />
      )}
    </View>
  );
}

function Traits({ traits }: { traits: NftDetail['attributes'] }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={[common.card, styles.card]}>
      <Text style={common.sectionTitle}>{t('assets.nftTraits')}</Text>
      <View style={styles.traits}>
        {traits.map(({ trait_type: trait, value }, index) => (
          <View
            key={`${trait}-${index}`}
            style={[styles.trait, { backgroundColor: theme.v9.bgPage }]}
          >
            <Text numberOfLines={1} style={common.subText}>
              {trait || t('assets.nftTrait')}
            </Text>
            <Text numberOfLines={2} style={common.bodyText}>
              {value || '—'}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

function Links({ nft }: { nft: NftDetail }) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const links = [
    ['OpenSea', nft.openseaUrl],
    ['Etherscan', nft.etherscanUrl],
  ] as const;
  return (
    <>
      {links.some(([, url]) => url) && (
        <Text style={common.sectionTitle}>{t('assets.nftViewOnChain')}</Text>
      )}
      <View style={styles.links}>
        {links.map(
          ([name, url]) =>
            url && (
              <Button
                key={name}
                kind="outline"
                icon="open-outline"
                label={name}
                onPress={() => void safeOpenUrl(url, { webPagesOnly: true })}
                style={styles.link}
              />
            ),
        )}
      </View>
      <Button
        kind="tonal"
        label={t('assets.nftSend')}
        onPress={() => showToast({ type: 'info', text1: t('assets.nftSendComingSoon') })}
      />
    </>
  );
}

const styles = StyleSheet.create({
  media: { aspectRatio: 1, alignItems: 'center', justifyContent: 'center' },
  card: { gap: 8 },
  badge: {
    alignSelf: 'flex-start',
    paddingHorizontal: 10,
    paddingVertical: 3,
    borderRadius: 12,
    overflow: 'hidden',
  },
  traits: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  trait: { flexGrow: 1, flexBasis: '45%', maxWidth: '49%', borderRadius: 12, padding: 10, gap: 2 },
  links: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  link: { flexGrow: 1 },
});
