import { Image } from 'expo-image';
import { useState, type RefObject } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import art from '@/assets/task-center/poster.svg';
import wordmark from '@/assets/brand/vorna-wordmark-white.svg';
import { useTexts } from '@/foundation/i18n/texts';
import { fixedColors } from '@/foundation/theme/tokens';
import { SvgQrCode } from '@/foundation/ui/SvgQrCode';
import { TASK_CENTER_ACCENT } from '@/tasks/parts/taskCenterAccent';
import { ownSite } from './inviteLink';

/** The size of the design, in its own units. */
export const POSTER = { width: 732, height: 1024 };
const WIDTH_AT_FIRST = 340;

interface InvitePosterCardProps {
  /** The view that is saved as a picture. */
  posterRef: RefObject<View | null>;
  code: string;
  inviteLink: string;
  onDrawn(): void;
}

/** The invite poster, scaled to its width. */
export function InvitePosterCard(props: InvitePosterCardProps) {
  const { posterRef, code, inviteLink, onDrawn } = props;
  const t = useTexts();
  const [width, setWidth] = useState(WIDTH_AT_FIRST);
  const size = (units: number) => Math.round((units * width * 10) / POSTER.width) / 10;
  const text = (fontSize: number) => ({
    fontSize: size(fontSize),
    lineHeight: size(1.2 * fontSize),
  });
  return (
    <View
      ref={posterRef}
      collapsable={false}
      onLayout={({ nativeEvent }) => {
        if (nativeEvent.layout.width > 0) setWidth(nativeEvent.layout.width);
        onDrawn();
      }}
      style={[styles.card, { padding: size(48) }]}
    >
      <View style={[styles.art, { left: size(314), top: size(395) }]}>
        <Image source={art} style={{ width: size(420), height: size(499) }} />
      </View>
      <View>
        <Text allowFontScaling={false} style={[styles.title, text(73)]}>
          {t('taskCenter.invite.posterTitleLead')}
        </Text>
        <Text allowFontScaling={false} style={[styles.title, styles.blue, text(73)]}>
          {t('taskCenter.invite.posterTitleBlue')}
        </Text>
        <Text allowFontScaling={false} style={[styles.white, text(26), { marginTop: size(24) }]}>
          {t('taskCenter.invite.posterSubtitle')}
        </Text>
      </View>
      <View style={{ gap: size(8) }}>
        <Text allowFontScaling={false} style={[styles.grey, text(24)]}>
          {t('taskCenter.invite.myCode')}
        </Text>
        <Text allowFontScaling={false} style={[styles.title, text(40)]}>
          {code || '--'}
        </Text>
      </View>
      <View style={[styles.code, { padding: size(10), borderRadius: size(12) }]}>
        <SvgQrCode value={inviteLink} size={Math.max(1, Math.round(size(180)))} />
      </View>
      <View style={[styles.brand, { gap: size(11) }]}>
        <Image
          contentFit="contain"
          source={wordmark}
          style={{ width: size(160), height: size(35) }}
        />
        <Text allowFontScaling={false} style={[styles.white, text(20)]}>
          {ownSite()}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    width: '100%',
    aspectRatio: POSTER.width / POSTER.height,
    justifyContent: 'space-between',
    borderRadius: 16,
    overflow: 'hidden',
    backgroundColor: fixedColors.black,
  },
  art: { position: 'absolute' },
  title: { color: TASK_CENTER_ACCENT.white, fontWeight: '600' },
  blue: { color: TASK_CENTER_ACCENT.sky },
  white: { color: TASK_CENTER_ACCENT.white },
  grey: { color: TASK_CENTER_ACCENT.grey },
  code: { alignSelf: 'flex-start', backgroundColor: TASK_CENTER_ACCENT.white },
  brand: { alignItems: 'center' },
});
