/*
 * Shows a card with today's points and the current streak on a gold ground, with a button that
 * leads to the 'TaskCenter' page. The check-in itself is not made here: the card reads the shared
 * check-in query and vanishes once that query says today is done. Each time the surrounding page
 * gains focus, the task center data is refreshed, so a check-in made elsewhere is noticed on
 * return.
 */
import { useFocusEffect, useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { useCallback } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { taskCenterCheckinQuery } from '@/foundation/api/taskCenter/checkin';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { PointsCoin } from '@/foundation/ui/PointsCoin';

/** A reminder of today's check-in, until it is done. */
export function CheckinBanner() {
  const t = useTexts();
  const navigation = useNavigation();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { data: checkin, isError } = useQuery(taskCenterCheckinQuery());
  // The empty dependency list keeps the callback the same between renders; a new one each time
  // would run the effect again after every render. `void` drops the promise, since a focus effect
  // may return nothing but a cleanup function.
  useFocusEffect(useCallback(() => void refreshTaskCenter(), []));
  // An error hides the banner even if older data is still cached.
  if (!checkin || isError || checkin.checkedInToday) return null;
  return (
    <View style={[common.card, styles.banner, { backgroundColor: theme.v9.gold }]}>
      <PointsCoin size={40} />
      <View style={styles.texts}>
        <Text style={common.rowTitleMedium}>
          {t('profile.checkInTitle', { points: checkin.todayPoints })}
        </Text>
        <Text style={[common.subText, { color: theme.v9.textTitle }]}>
          {t('profile.checkInSub', { days: checkin.streakDays })}
        </Text>
      </View>
      <Button label={t('profile.checkInCta')} onPress={() => navigation.navigate('TaskCenter')} />
    </View>
  );
}

const styles = StyleSheet.create({
  banner: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 2 },
});
