import { timeZone } from '@/foundation/time/present';
import { clockDigits, twoDigits } from '@/foundation/time/timeFormat';

const isChinese = (language?: string) => (language ?? '').toLowerCase().startsWith('zh');
const dateOf = (time: number): Date | undefined => {
  const date = new Date(time);
  return Number.isFinite(time) && time > 0 && !Number.isNaN(date.getTime()) ? date : undefined;
};

const WEEKDAYS = {
  zh: ['星期日', '星期一', '星期二', '星期三', '星期四', '星期五', '星期六'],
  en: ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'],
};

function clock(date: Date, language?: string, zone?: string): string {
  const digits = clockDigits(date, zone);
  if (isChinese(language)) return digits;
  const hours = Number(digits.slice(0, 2));
  return `${twoDigits(hours % 12 || 12)}${digits.slice(2)} ${hours < 12 ? 'AM' : 'PM'}`;
}

/** The time of one message; `time` in ms. */
export function formatChatMessageTime(
  time: number,
  language?: string,
  zone = timeZone.get(),
): string {
  const date = dateOf(time);
  return date ? clock(date, language, zone) : '';
}

const dayStart = (date: Date, daysLater = 0) =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + daysLater).getTime();

/** When a conversation was last written in: the time today, the weekday this week, else the date. */
export function formatConversationListTime(
  time: number,
  language?: string,
  now = Date.now(),
): string {
  const date = dateOf(time);
  const today = dateOf(now);
  if (!date || !today) return '';
  if (dayStart(date) === dayStart(today)) return clock(date, language);
  const sunday = dayStart(today, -today.getDay());
  const nextSunday = dayStart(today, 7 - today.getDay());
  if (time >= sunday && time < nextSunday) {
    return WEEKDAYS[isChinese(language) ? 'zh' : 'en'][date.getDay()] ?? '';
  }
  const day = `${twoDigits(date.getMonth() + 1)}/${twoDigits(date.getDate())}`;
  if (date.getFullYear() === today.getFullYear()) return day;
  return isChinese(language) ? `${date.getFullYear()}/${day}` : `${day}/${date.getFullYear()}`;
}
