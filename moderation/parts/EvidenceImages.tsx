import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { EVIDENCE } from '@/foundation/media/images';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { RemoveCorner } from '@/foundation/ui/RemoveCorner';
import { Tappable } from '@/foundation/ui/Tappable';
import { pickFromAlbum } from '@/platform/media/pickers';

interface EvidenceImagesProps {
  label: string;
  /** The local addresses of the pictures. */
  images: readonly string[];
  most: number;
  onChange: (change: (images: readonly string[]) => readonly string[]) => void;
}

async function pickImages(room: number): Promise<string[]> {
  try {
    const files = await pickFromAlbum({ kinds: ['image'], most: room, smaller: EVIDENCE });
    return files.map(({ uri }) => uri).filter(Boolean);
  } catch (error) {
    console.warn('[moderation] album not opened', error);
    return [];
  }
}

/** The pictures that the user adds as evidence. */
export function EvidenceImages({ label, images, most, onChange }: EvidenceImagesProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const add = async () => {
    const added = await pickImages(most - images.length);
    onChange((known) => [...known, ...added].slice(0, most));
  };
  return (
    <View style={styles.block}>
      <View style={styles.heading}>
        <Text style={[common.fieldLabel, styles.label]}>{label}</Text>
        <Text style={common.subText}>{`${images.length} / ${most}`}</Text>
      </View>
      <View style={styles.row}>
        {images.map((uri) => (
          <View key={uri}>
            <Image source={uri} contentFit="cover" style={styles.tile} />
            <RemoveCorner
              label={t('postReport.removeScreenshot')}
              onPress={() => onChange((known) => known.filter((other) => other !== uri))}
            />
          </View>
        ))}
        {images.length < most && (
          <Tappable
            aria-label={t('postReport.add')}
            onPress={() => void add()}
            style={[styles.tile, styles.add, { borderColor: theme.v9.textSub }]}
          >
            <Icon name="add" size={24} color={theme.v9.brandDeep} />
            <Text style={common.subText}>{t('postReport.add')}</Text>
          </Tappable>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: 8 },
  heading: { flexDirection: 'row', gap: 12, paddingHorizontal: 4 },
  label: { flex: 1 },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  tile: { width: 88, height: 88, borderRadius: 12 },
  add: { alignItems: 'center', justifyContent: 'center', borderWidth: 1, borderStyle: 'dashed' },
});
