import { StyleSheet, Text, View } from 'react-native';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import type { TYPES } from '@/platform/im/constants';
import { useBubbleColors } from '@/chat/kinds/bubble/bubbleColors';
import { usualActions, type ElementProps, type MessageKind } from '@/chat/kinds/messageKind';

type LocationType = typeof TYPES.MSG_LOCATION;

function LocationElement({ message }: ElementProps<LocationType>) {
  const { text, quiet, accent } = useBubbleColors(message);
  const { description, latitude, longitude } = message.getMessageContent();
  const place = `${latitude.toFixed(4)}, ${longitude.toFixed(4)}`;
  return (
    <View style={styles.row}>
      <Icon name="location-outline" size={20} color={accent} />
      <View style={styles.texts}>
        {description.trim() !== '' && (
          <Text numberOfLines={3} style={[styles.name, { color: text }]}>
            {description.trim()}
          </Text>
        )}
        <Text style={[styles.place, { color: quiet }]}>{place}</Text>
      </View>
    </View>
  );
}

export const locationKind: MessageKind<LocationType> = {
  placement: 'bubble',
  Element: LocationElement,
  preview: (_message, t) => t('preview.location'),
  actions: usualActions,
};

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  texts: { flexShrink: 1 },
  name: { ...typography.large },
  place: { ...typography.small },
});
