import { Image } from 'expo-image';
import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import logo from '@/assets/brand/vorna-mark-color.png';
import { fixedColors } from '@/foundation/theme/tokens';
import { RemoteImage } from '@/foundation/ui/RemoteImage';
import { isOwnFile } from '@/platform/config/ownFile';
import { AssistantAvatar } from './AssistantAvatar';
import { avatarLetter, avatarPalette, handleImageUrl } from './avatarRules';
import { USER_AVATAR_DEFAULT } from './defaultPictures';
import { AI_MENTION_USER_ID, isSystemImAccount } from './systemAccount';

interface AvatarProps {
  uri?: string;
  size?: number;
  radius?: number;
  styles?: StyleProp<ViewStyle>;
}

/** A picture, or the default one when it can't be loaded. */
export function Avatar({ uri, size = 40, radius = 20, styles: extra }: AvatarProps) {
  const address = handleImageUrl(uri && isOwnFile(uri) ? uri : undefined);
  return (
    <View aria-hidden style={[styles.box, styles.picture, square(size, radius), extra]}>
      <RemoteImage source={address} standIn={USER_AVATAR_DEFAULT} style={styles.fill} />
    </View>
  );
}

interface SystemImAvatarProps extends AvatarProps {
  userId?: string;
  name?: string;
}

/** Everyone's avatar: the picture, else the name's first letter; Vorna's own account shows the logo. */
export function SystemImAvatar(props: SystemImAvatarProps) {
  const { userId, uri, size = 40, name, styles: extra } = props;
  const radius = props.radius ?? size / 2;
  // Pictures on foreign hosts are not loaded: the letter says more than the default picture.
  const hasPicture = uri !== undefined && uri !== '' && isOwnFile(uri);
  const letter = hasPicture ? '' : avatarLetter(name);
  if (userId === AI_MENTION_USER_ID) return <AssistantAvatar size={size} />;
  if (isSystemImAccount(userId)) {
    return (
      <View aria-hidden style={[styles.box, styles.logo, square(size, radius), extra]}>
        <Image source={logo} contentFit="contain" style={styles.logoPicture} />
      </View>
    );
  }
  if (!letter) return <Avatar uri={uri} size={size} radius={radius} styles={extra} />;
  const { bg, fg } = avatarPalette(letter);
  return (
    <View aria-hidden style={[styles.box, square(size, radius), { backgroundColor: bg }, extra]}>
      <Text
        allowFontScaling={false}
        style={[styles.letter, { color: fg, fontSize: Math.round(size * 0.34) }]}
      >
        {letter}
      </Text>
    </View>
  );
}

function square(size: number, radius: number): ViewStyle {
  return { width: size, height: size, borderRadius: radius };
}

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  picture: { backgroundColor: fixedColors.behindPicture },
  fill: { width: '100%', height: '100%' },
  logo: { backgroundColor: fixedColors.white },
  logoPicture: { width: '78%', height: '78%' },
  letter: { fontWeight: '600' },
});
