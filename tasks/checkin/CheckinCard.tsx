/*
 * Draws today and the next six days as a row of circles, with a check-in button below. The week is
 * worked out anew from the `checkin` prop on each render, so the card holds no copy of the streak.
 * Today's circle and the button share one press handler, which runs `checkIn`; that refreshes the
 * task center data, and the new state comes back in through the prop. The card's own state is just
 * a counter of the coin bursts to play.
 */
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import type { TaskCenterCheckinState } from '@/foundation/api/taskCenter/checkin';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { CoinBurst } from '@/tasks/parts/CoinBurst';
import { TASK_CENTER_ACCENT } from '@/tasks/parts/taskCenterAccent';
import { checkIn } from './checkIn';
import { buildHomeCheckinWeekDays, type HomeCheckinWeekDay } from './checkinWeek';

interface CheckinCardProps {
  checkin: TaskCenterCheckinState;
  /**
   * Called by the link in the card's head; where the items are shown is up to the parent.
   */
  onOpenItems(): void;
}

/** The daily check-in; the longer the streak, the more points it brings. */
export function CheckinCard({ checkin, onOpenItems }: CheckinCardProps) {
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  // Serves as the key of `CoinBurst`: going from 1 to 2 mounts a new burst, so the animation plays
  // again. At 0 none is drawn, so opening the page does not set one off.
  const [bursts, setBursts] = useState(0);
  const { run, isRunning } = useAction(async () => {
    // `checkIn` gives false if the server had already counted today, and then there are no coins.
    // The updater form counts from the latest value, not from the one at the time of the press.
    if (await checkIn()) setBursts((count) => count + 1);
  }, 'assets.loadFailed');
  // The first entry is today. The button takes its points from there, so that it names the same
  // number as today's circle.
  const week = buildHomeCheckinWeekDays(checkin);
  const pressCheckIn = () => {
    // A day that is already done starts no request, whichever of the two controls was pressed.
    if (!checkin.checkedInToday) void run();
  };
  return (
    <View style={common.card}>
      <View style={styles.head}>
        <Text role="heading" style={[common.sectionTitle, styles.title]}>
          {t('taskCenter.home.checkinCardTitle')}
        </Text>
        <Tappable onPress={onOpenItems}>
          <Text style={common.linkText}>{t('taskCenter.home.myItems')}</Text>
        </Tappable>
      </View>
      <View style={styles.week}>
        {week.map((day) => (
          <CheckinDay key={day.offset} day={day} isRunning={isRunning} onPress={pressCheckIn} />
        ))}
      </View>
      <View>
        <Button
          block
          label={
            checkin.checkedInToday
              ? t('taskCenter.home.checkinChecked')
              : t('taskCenter.home.checkinCta', { points: week[0]?.points ?? checkin.todayPoints })
          }
          kind={checkin.checkedInToday ? 'tonal' : 'primary'}
          disabled={checkin.checkedInToday}
          loading={isRunning}
          onPress={pressCheckIn}
        />
        {bursts > 0 && <CoinBurst key={bursts} />}
      </View>
    </View>
  );
}

/**
 * Picks the colour of the points inside a circle; `plain` is the theme's text colour, used for the
 * days on a pale ground.
 */
const textOf = ({ state, offset }: HomeCheckinWeekDay, plain: string) => {
  // The seventh circle has the accent gold as its ground, not the colour that belongs to its
  // state, so its text needs the dark ink in any theme.
  if (offset === 6) return TASK_CENTER_ACCENT.ink;
  return state === 'today_todo' ? TASK_CENTER_ACCENT.white : plain;
};

interface DayProps {
  day: HomeCheckinWeekDay;
  /**
   * True for the whole row while a check-in runs, but a spinner appears just in the circle that is
   * still to do, which is today's.
   */
  isRunning: boolean;
  onPress(): void;
}

function CheckinDay({ day, isRunning, onPress }: DayProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { v9 } = theme;
  const { state, offset, points, dayNumber } = day;
  // Just today's circle can be pressed, and only until the check-in is done; the days to come are
  // disabled.
  const isOpen = state === 'today_todo';
  const worth = t('taskCenter.home.checkinPoints', { points });
  // A lookup by state: any state added to `HomeCheckinWeekDay` needs an entry here and in `ground`
  // below. This text is also what a screen reader hears along with the points, so a finished day
  // is announced as checked in although its visible caption merely says that it is today.
  const label = {
    today_todo: t('taskCenter.home.checkinDayToday'),
    today_done: t('taskCenter.home.checkinChecked'),
    future: t('taskCenter.home.checkinDayN', { n: dayNumber }),
  }[state];
  // The tick replaces a text that would not fit.
  const shownLabel = state === 'today_done' ? t('taskCenter.home.checkinDayToday') : label;
  // For the seventh day `styles.last` comes later in the style list and overrides this colour.
  const ground = { today_todo: v9.brand, today_done: v9.incomeSoft, future: v9.bgField }[state];
  return (
    <Tappable
      aria-label={`${label} ${worth}`}
      disabled={!isOpen}
      onPress={onPress}
      style={styles.day}
    >
      <View style={[styles.circle, { backgroundColor: ground }, offset === 6 && styles.last]}>
        {state === 'today_done' ? (
          <Icon name="checkmark" size={20} color={v9.income} />
        ) : isOpen && isRunning ? (
          <ActivityIndicator size="small" color={TASK_CENTER_ACCENT.white} />
        ) : (
          <Text
            allowFontScaling={false}
            style={[styles.points, { color: textOf(day, v9.textTitle) }]}
          >
            {worth}
          </Text>
        )}
      </View>
      <Text
        {...SNUG_TEXT}
        style={[common.subText, styles.label, isOpen && { color: v9.brandDeep }]}
      >
        {shownLabel}
      </Text>
    </Tappable>
  );
}

const styles = StyleSheet.create({
  head: { minHeight: 24, flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { flex: 1 },
  week: { flexDirection: 'row', marginTop: 4, marginBottom: 16, marginHorizontal: -6 },
  day: { flex: 1, minHeight: 64, alignItems: 'center', gap: 6 },
  circle: {
    // On the narrowest phones seven of them would touch each other.
    width: '94%',
    maxWidth: 40,
    aspectRatio: 1,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
  },
  last: { backgroundColor: TASK_CENTER_ACCENT.gold },
  points: { fontSize: typography.small.fontSize, fontWeight: '700' },
  label: { ...typography.tiny, textAlign: 'center' },
});
