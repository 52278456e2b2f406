import type { ComponentType } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { fixedColors, shadow, typography, v9LightColors } from '@/foundation/theme/tokens';
import { PointsCoin } from '@/foundation/ui/PointsCoin';
import type { ToastRequest } from './toastRequest';

interface BodyProps {
  toast: ToastRequest;
}

function TextToast({ toast: { text1, text2 } }: BodyProps) {
  const { width } = useWindowDimensions();
  return (
    <View style={[styles.card, { width: Math.min(width - 32, 400) }]}>
      {text1 ? <Text style={styles.text}>{text1}</Text> : null}
      {text2 ? <Text style={styles.text}>{text2}</Text> : null}
    </View>
  );
}

function RewardToast({ toast: { props = {} } }: BodyProps) {
  const { width } = useWindowDimensions();
  const t = useTexts();
  const { title, amount, review, reviewText } = props;
  return (
    <View style={[styles.pill, { maxWidth: Math.min(width - 32, 420) }]}>
      <PointsCoin size={22} style={review ? styles.dimmed : undefined} />
      <Text numberOfLines={1} style={styles.rewardTitle}>
        {title}
      </Text>
      {review ? (
        <Text style={styles.review}>{reviewText ?? t('common.rewardUnderReview')}</Text>
      ) : amount ? (
        <Text style={styles.amount}>{amount}</Text>
      ) : null}
    </View>
  );
}

/** Toasts keep their colours in both themes. */
export const appToastConfig: Record<NonNullable<ToastRequest['type']>, ComponentType<BodyProps>> = {
  success: TextToast,
  error: TextToast,
  info: TextToast,
  reward: RewardToast,
};

const styles = StyleSheet.create({
  card: {
    minHeight: 52,
    justifyContent: 'center',
    gap: 4,
    paddingHorizontal: 20,
    paddingVertical: 16,
    borderRadius: 12,
    backgroundColor: v9LightColors.brandSoft,
    boxShadow: shadow.middle,
  },
  text: {
    color: v9LightColors.brandDeep,
    ...typography.caption,
    lineHeight: 18,
    fontWeight: '500',
  },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 10,
    paddingLeft: 10,
    paddingRight: 16,
    borderRadius: 12,
    backgroundColor: v9LightColors.textTitle,
    boxShadow: shadow.high,
  },
  dimmed: { opacity: 0.35 },
  rewardTitle: { flexShrink: 1, color: fixedColors.white, ...typography.base, fontWeight: '500' },
  review: { color: fixedColors.quietOnDark, fontSize: typography.base.fontSize, fontWeight: '600' },
  amount: { color: fixedColors.goldOnDark, fontSize: typography.base.fontSize, fontWeight: '700' },
});
