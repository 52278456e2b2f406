import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import type { TYPES } from '@/platform/im/constants';
import { bubbleCorners } from '../bubbleShape';
import { usualActions, type ElementProps, type MessageKind } from '../messageKind';
import { pictureSize } from '../pictureSize';

type ImageType = typeof TYPES.MSG_IMAGE;

function ImageMessage({ message, ...joins }: ElementProps<ImageType>) {
  const { v9 } = useAppTheme().theme;
  const { url, width, height } = message.getMessageContent();
  const { progress } = message;
  return (
    <View
      style={[
        styles.picture,
        bubbleCorners(message, joins),
        { backgroundColor: v9.bgField },
        pictureSize(width, height),
      ]}
    >
      <Image source={url} transition={120} style={StyleSheet.absoluteFill} contentFit="cover" />
      {progress !== undefined && progress < 1 && message.status === 'unSend' && (
        <View style={styles.veil}>
          <Text style={styles.percent}>{Math.round(progress * 100)}%</Text>
        </View>
      )}
    </View>
  );
}

export const imageKind: MessageKind<ImageType> = {
  placement: 'bare',
  Element: ImageMessage,
  preview: (_message, t) => t('preview.image'),
  actions: usualActions,
  press: (message, host) => host.showPicture(message),
};

const styles = StyleSheet.create({
  picture: { overflow: 'hidden' },
  veil: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0,0,0,0.35)',
  },
  percent: { color: '#FFFFFF', fontSize: 14, fontWeight: '600' },
});
