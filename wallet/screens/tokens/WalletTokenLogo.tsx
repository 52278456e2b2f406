import { Image, type ImageSource } from 'expo-image';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { TokenRef } from '@/foundation/api/wallet/tokens';
import { onBetterConnection } from '@/foundation/ui/onBetterConnection';
import { avatarLetter, avatarPalette } from '@/foundation/ui/people/avatarRules';
import { bundledChainLogo, bundledTokenLogo } from './bundledLogos';
import { tokenLogoCandidates } from './tokenLogoCandidates';

interface WalletTokenLogoProps extends TokenRef {
  logoUrl?: string | null;
  /** The token's symbol, whose first letter stands in for a missing logo. */
  symbol: string;
  size?: number;
  /** The network's own mark instead of its coin's. */
  isChain?: boolean;
}

const PATIENCE_MS = 6000;

/** Which address of a logo has worked, so that a row that is shown again doesn't try them all. */
const served = new Map<string, number>();

/** The logo of a token or a network; its first letter until a picture is loaded. */
export function WalletTokenLogo(props: WalletTokenLogoProps) {
  const { symbol, size = 40, isChain, ...token } = props;
  const bundled = isChain ? bundledChainLogo(token.chainId) : bundledTokenLogo(token);
  const addresses = bundled ? [] : tokenLogoCandidates(token);
  const places = addresses.map(({ uri }) => uri).join(' ');
  const letter = avatarLetter(symbol).toUpperCase() || '?';
  const { bg, fg } = avatarPalette(letter);
  const shown = bundled ? String(bundled) : places;
  const [loaded, setLoaded] = useState<string>();
  return (
    <View
      aria-hidden
      style={[
        styles.box,
        { width: size, height: size, borderRadius: size / 2, backgroundColor: bg },
      ]}
    >
      <Text
        allowFontScaling={false}
        style={[
          styles.letter,
          { color: fg, fontSize: Math.round(size * 0.4) },
          // It would shine through a logo with a clear ground.
          loaded === shown && styles.unseen,
        ]}
      >
        {letter}
      </Text>
      {bundled ? (
        <Image
          source={bundled}
          recyclingKey={shown}
          onLoad={() => setLoaded(shown)}
          style={styles.picture}
        />
      ) : (
        <FirstThatLoads
          key={places}
          name={places}
          addresses={addresses}
          isLoaded={loaded === places}
          onLoad={() => setLoaded(places)}
        />
      )}
    </View>
  );
}

interface FirstThatLoadsProps {
  name: string;
  addresses: readonly ImageSource[];
  isLoaded: boolean;
  onLoad: () => void;
}

function FirstThatLoads({ name, addresses, isLoaded, onLoad }: FirstThatLoadsProps) {
  const [tried, setTried] = useState(served.get(name) ?? 0);
  const [round, setRound] = useState(0);
  const source = addresses[tried];

  useEffect(() => {
    if (!source || isLoaded) return;
    const timer = setTimeout(() => setTried(tried + 1), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [source, isLoaded, tried]);

  const isMissing = addresses.length > 0 && !isLoaded;
  useEffect(() => {
    if (!isMissing) return;
    return onBetterConnection(() => {
      setTried(served.get(name) ?? 0);
      setRound((before) => before + 1);
    });
  }, [isMissing, name]);

  if (!source) return null;
  return (
    <Image
      // A picture that has failed does not load the same address again.
      key={round}
      // Kept on the device, so that the next start shows the logo without the network.
      cachePolicy="memory-disk"
      source={source}
      onLoad={() => {
        served.set(name, tried);
        onLoad();
      }}
      onError={() => setTried(tried + 1)}
      style={[styles.picture, !isLoaded && styles.unseen]}
    />
  );
}

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  letter: { fontWeight: '600' },
  picture: { ...StyleSheet.absoluteFill },
  unseen: { opacity: 0 },
});
